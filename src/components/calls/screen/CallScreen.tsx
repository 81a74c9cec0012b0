/*
 * Decides which parts of a call are mounted for its present phase. `CallScreen` plays the voices
 * at all times and adds `OngoingCall` while the phase isn't idle. That one picks the folded form
 * or the full layer, and inside the layer the stage for a group that no longer rings, or else the
 * single layout. The sheet for adding people lies beside both forms, so folding doesn't close it.
 */
import { useEffect, useState } from "react";
import { AddToCallSheet } from "@/components/calls/people";
import { RemoteAudio } from "@/components/calls/stage";
import { useT } from "@/platform/i18n";
import { useCalls } from "@/stores/calls";
import { BroadcastToast } from "./broadcast";
import { CallLayer } from "./CallLayer";
import { FoldedCall } from "./folded";
import { forgetOpenSettings } from "./open-settings";
import { useOthers } from "./people";
import { usePhase } from "./phase";
import { Ringing } from "./Ringing";
import { SingleLayout } from "./SingleLayout";
import { StageLayout } from "./StageLayout";

/** Every voice and every shared sound, whatever is on screen: folding the call or a second ring cuts no word. */
function Voices() {
  const peer = useCalls(({ pair }) => pair.peer);
  const stream = useCalls(({ pair }) => pair.remoteStream);
  const screenSound = useCalls(({ pair }) => pair.media?.remoteScreenAudio);
  const streams = useCalls(({ group }) => group.streams);
  const screens = useCalls(({ group }) => group.screens);
  const volumes = useCalls((calls) => calls.volumes);
  // A voice goes by the person's id, a shared screen by that id plus "#screen": person 7 may have
  // "7" and "7#screen", each with its own volume. The id is also the React key, so one can end
  // without remounting the other.
  const heard = [
    ...(peer && stream ? [{ id: peer.id, stream }] : []),
    ...(peer && screenSound ? [{ id: `${peer.id}#screen`, stream: screenSound }] : []),
    ...streams.map((each) => ({ id: each.peerId, stream: each.stream })),
    ...screens.map((each) => ({ id: `${each.peerId}#screen`, stream: each.stream })),
  ];
  // Streams without a sound track get no player, and a volume nobody has set counts as 1.
  return heard
    .filter((each) => each.stream.getAudioTracks().length > 0)
    .map((each) => <RemoteAudio key={each.id} stream={each.stream} volume={volumes[each.id] ?? 1} />);
}

function useTitle(): string {
  const t = useT();
  const { isGroup } = usePhase();
  const others = useOthers();
  const incoming = useCalls(({ group }) => group.incoming);
  const chat = useCalls((calls) => calls.chat);
  if (!isGroup) return others[0]?.name ?? "";
  // A name is taken only when there is exactly one other person; `||` below also passes over empty
  // names.
  const only = others.length === 1 ? others[0]?.name : "";
  return incoming?.chatName || only || chat?.name || t("Групповой звонок");
}

/** The one call, in the form that it has now. */
function OngoingCall() {
  const { isGroup, state } = usePhase();
  const isFolded = useCalls(({ minimized }) => minimized);
  const title = useTitle();
  const others = useOthers();
  const [isAdding, setAdding] = useState(false);
  const person = isGroup ? null : (others[0] ?? null);
  // Closes the sheet during render once the call is no longer active, so it doesn't come back by
  // itself when the call is active again.
  if (isAdding && state !== "active") setAdding(false);
  // The function is returned as the effect's cleanup: it runs when the call's screen unmounts, not
  // when it mounts.
  useEffect(() => forgetOpenSettings, []);
  const isRinging = state === "incoming";
  const onAdd = () => setAdding(true);
  return (
    <>
      <BroadcastToast />
      {isRinging && <Ringing />}
      {isFolded && !isRinging ? (
        <FoldedCall person={person} title={title} />
      ) : (
        <CallLayer>
          {isGroup && !isRinging ? (
            <StageLayout title={title} onAdd={onAdd} />
          ) : (
            <SingleLayout person={person} title={title} onAdd={onAdd} />
          )}
        </CallLayer>
      )}
      {isAdding && <AddToCallSheet onClose={() => setAdding(false)} />}
    </>
  );
}

export function CallScreen() {
  const isUp = usePhase().state !== "idle";
  return (
    <>
      <Voices />
      {isUp && <OngoingCall />}
    </>
  );
}
