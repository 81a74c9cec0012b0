import { useEffect, useState } from "react";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { api } from "@/server/api";
import { awaitRefresh, chatList, isChatListKnown } from "@/stores/chats";
import { ownProfile } from "@/stores/profile";
import { type ForwardTarget, forwardTargets, inKnownPlaces } from "./targets";

export interface TargetOptions {
  /** Also the channels where the user may publish. */
  includeChannels?: boolean;
  excludeChatId?: string;
  includeWall?: boolean;
}

const NO_CHANNELS: ReadonlySet<string> = new Set();

/** The channels where the user may publish: the chat list also has those that they only read. */
function useOwnChannels(isWanted = false): ReadonlySet<string> {
  const [channels, setChannels] = useState(NO_CHANNELS);
  useEffect(() => {
    if (!isWanted) return;
    let isShown = true;
    api.getMyChannels().then(
      (all) => {
        const own = all.filter(({ my_role }) => my_role === "owner" || my_role === "admin");
        if (isShown) setChannels(new Set(own.map(({ id }) => id)));
      },
      () => {}, // without an answer only the channels are missing
    );
    return () => {
      isShown = false;
    };
  }, [isWanted]);
  return channels;
}

/**
 * Holds the rows still while the sheet is open: a message that comes raises its chat, and a tap would send to whatever
 * stands there then. The own channels, which come a moment later, find their places among the others.
 */
function useSteadyPlaces(targets: readonly ForwardTarget[] | null, channels: ReadonlySet<string>) {
  const [shown, setShown] = useState({ channels, ids: [] as readonly string[] });
  const known = shown.channels === channels ? shown.ids : [];
  const placed = targets && inKnownPlaces(targets, known);
  if (placed && (placed.length !== known.length || placed.some(({ id }, at) => id !== known[at])))
    setShown({ channels, ids: placed.map(({ id }) => id) });
  return placed;
}

/** null while there is no list to show. */
export function useTargets({ includeChannels, includeWall, excludeChatId }: TargetOptions) {
  const t = useT();
  const chats = useStore(chatList);
  const isKnown = useStore(isChatListKnown);
  // without it the user would stand for the other side of every direct chat
  const myId = useStore(ownProfile, (profile) => profile?.id);
  const channels = useOwnChannels(includeChannels);
  const [attempt, setAttempt] = useState(0);
  const [failedAttempt, setFailedAttempt] = useState(-1);

  useEffect(() => {
    if (!isKnown) awaitRefresh().catch(() => setFailedAttempt(attempt));
  }, [isKnown, attempt]);

  const targets = useSteadyPlaces(
    isKnown && myId
      ? forwardTargets(chats, myId, includeChannels, excludeChatId).filter(
          ({ id, kind }) => kind !== "channel" || channels.has(id),
        )
      : null,
    channels,
  );
  const wall: ForwardTarget = { id: "wall", title: t("Стена"), kind: "wall" };
  return {
    targets: targets && includeWall ? [wall, ...targets] : targets,
    hasFailed: !isKnown && failedAttempt === attempt,
    retry: () => setAttempt(attempt + 1),
  };
}
