/** The sheets through which a playlist or one of its tracks reaches others. */
import { Link2, Link2Off, type LucideIcon, Megaphone, Send } from "lucide-react";
import { type ReactNode, useEffect, useState } from "react";
import { Avatar, Button, classes, MaskIcon, Sheet, useBusy, useOwnClose } from "@/components/kit";
import type { ForwardTarget } from "@/components/sharing/chat-picker";
import { useT } from "@/platform/i18n";
import { playlistShareLink, sharePlaylistLink, tellShared } from "@/platform/links";
import { useStore } from "@/platform/store";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { Playlist, Track } from "@/server/api/records";
import { sendingOnce } from "@/stores/forwarding";
import { musicLists, playlistDisplayName, refreshPlaylists } from "@/stores/music";
import type { OpenPlaylist } from "./OpenPlaylist";
import { chatTargets, loadChatTargets, targetsAmong } from "./targets";

/**
 * The sheet keeps no state of its own: the link is opened and closed through `page`, while the
 * parent decides what follows `onSend` and `onClose`.
 */
interface ShareSheetProps {
  page: OpenPlaylist;
  playlist: Playlist;
  onSend: () => void;
  onClose: () => void;
}

export function PlaylistShareSheet({ page, playlist, onSend, onClose }: ShareSheetProps) {
  const t = useT();
  const offerPlaylistLink = async () => {
    // Closed before the link is asked for, so the sheet doesn't wait for the server; a failure can
    // then only be told by a toast.
    onClose();
    try {
      // The token has to come first, since the shared address is made from it.
      const token = await page.openLink();
      tellShared(await sharePlaylistLink(playlistDisplayName(playlist), token));
      // Not awaited: the link has been shared by now, and the refresh changes nothing in what the
      // user is told.
      void refreshPlaylists();
    } catch (error) {
      toastFailure(error, "Не получилось");
    }
  };
  // Offered only while the playlist has a `share_token`, as without one there is no link to close.
  const closeLink = () => {
    onClose();
    void page.closeLink();
  };
  return (
    <Sheet title={t("Поделиться плейлистом")} onClose={onClose}>
      <p className="text-small text-muted-foreground">
        {t("В чате или посте плейлист появится карточкой: его можно послушать, развернуть и сохранить себе.")}
      </p>
      <div className="-mx-2 grid gap-0.5">
        <Choice icon={Send} label={t("Отправить в чат")} onClick={onSend} />
        <Choice icon={Link2} label={t("Поделиться ссылкой")} onClick={offerPlaylistLink} />
        {playlist.share_token && (
          <Choice
            icon={Link2Off}
            label={t("Закрыть ссылку")}
            hint={t("Карточки в сообщениях перестанут открываться")}
            onClick={closeLink}
            isDanger
          />
        )}
      </div>
    </Sheet>
  );
}

interface ChoiceProps {
  icon: LucideIcon;
  label: string;
  hint?: string;
  onClick: () => void;
  isDanger?: boolean;
}

/**
 * Shared by the choices, the chats and the channels, so that rows of different sheets line up;
 * `disabled:opacity-50` dims them while something is being sent.
 */
const ROW =
  "press flex min-h-13 w-full items-center gap-3 rounded-[14px] px-2 py-1.5 text-left hover:bg-surface-3 disabled:opacity-50";

/**
 * `isDanger` changes the colour alone: nothing asks for confirmation, the click goes straight to
 * `onClick`.
 */
const Choice = ({ icon: Icon, label, hint, onClick, isDanger }: ChoiceProps) => (
  <button type="button" onClick={onClick} className={classes(ROW, isDanger && "text-destructive")}>
    <span className="grid size-10 shrink-0 place-items-center">
      <Icon aria-hidden size={20} />
    </span>
    <span className="min-w-0">
      <span className="block text-row font-medium">{label}</span>
      {hint && <span className="block text-small opacity-80">{hint}</span>}
    </span>
  </button>
);

interface TargetSheetProps {
  /** The name of what is sent. */
  name: string;
  /** Rows before the chats. */
  first?: (send: (id: string) => void, isBusy: boolean) => ReactNode;
  /**
   * Shown once the chats have come and none can be chosen. Without it the place stays empty, as in
   * the playlist's sheet, where channels may stand above.
   */
  noChatsText?: string;
  /**
   * Must reject when sending fails: the success toast and the closing follow whenever it resolves.
   */
  send: (chatId: string) => Promise<unknown>;
  onClose: () => void;
}

/** Asks for one chat, and sends there. */
function TargetSheet({ name, first, noChatsText, send, onClose }: TargetSheetProps) {
  const t = useT();
  // Holds null while loading, "failed" after an error, otherwise the chats. The store outlives the
  // sheet, so a list loaded earlier is there at the first render.
  const chats = useStore(chatTargets);
  const close = useOwnClose(onClose);
  // One flag for the whole sheet: while one sending runs, the rows of all chats are disabled, and
  // `first` is given the flag to do the same with its own.
  const [isBusy, run] = useBusy();
  // Costs nothing when the sheet is opened again: loadChatTargets returns at once if the list is
  // there or on its way. After "failed" it does ask again, as the retry button does.
  useEffect(() => void loadChatTargets(), []);
  const sendTo = (id: string) =>
    run(async () => {
      // The order matters: if this rejects, neither the toast nor the closing is reached, and the
      // sheet stays open for another try.
      await send(id);
      toast.success(t("Отправлено"));
      close();
    });
  // Null both while loading and after a failure, so the text about having no chats needs a real
  // answer: `targets?.length === 0` holds for an empty list, not for null.
  const targets = chats && chats !== "failed" ? targetsAmong(chats) : null;
  return (
    <Sheet title={t("Отправить в чат")} onClose={onClose} className="max-h-[70dvh]">
      <p className="-mt-3 truncate text-row text-muted-foreground">{name}</p>
      <div className="focus-inside -mx-2 grid grid-cols-[minmax(0,1fr)]">
        {first?.((id) => void sendTo(id), isBusy)}
        {chats === null && (
          <p role="status" className="p-4 text-center text-row text-muted-foreground">
            {t("Загрузка…")}
          </p>
        )}
        {chats === "failed" && (
          <div className="grid justify-items-center gap-3 p-4 text-row text-muted-foreground">
            {t("Не удалось загрузить чаты")}
            <Button variant="secondary" onClick={() => void loadChatTargets()}>
              {t("Повторить")}
            </Button>
          </div>
        )}
        {targets?.length === 0 && noChatsText && (
          <p className="p-4 text-center text-row text-muted-foreground">{noChatsText}</p>
        )}
        {targets?.map((target) => (
          <button
            key={target.id}
            type="button"
            disabled={isBusy}
            onClick={() => void sendTo(target.id)}
            className={ROW}
          >
            <TargetPicture target={target} />
            <span className="min-w-0 truncate text-row font-medium">{target.title}</span>
          </button>
        ))}
      </div>
    </Sheet>
  );
}

/**
 * Saved messages get a sign instead of an avatar. For other targets the avatar goes by `peerId`
 * where there is one, and by the chat's own id otherwise.
 */
const TargetPicture = ({ target: { id, kind, peerId, avatar } }: { target: ForwardTarget }) =>
  kind === "saved" ? (
    <span className="grid size-10 shrink-0 place-items-center rounded-avatar bg-accent text-accent-foreground">
      <MaskIcon name="navSaved" size={18} />
    </span>
  ) : (
    <Avatar id={peerId ?? id} avatarUrl={avatar} className="size-10" />
  );

interface SendPlaylistSheetProps {
  page: OpenPlaylist;
  playlist: Playlist;
  onClose: () => void;
}

/** Sends the playlist's link, which is shown as a card; channels take it, too. */
export function SendPlaylistSheet({ page, playlist, onClose }: SendPlaylistSheetProps) {
  const t = useT();
  // May be missing; `channels?.map` below then gives no rows, and the chats are shown without
  // them.
  const channels = useStore(musicLists, (lists) => lists.channels);
  // The function itself is passed, not its result: React calls it once, at the first render, and
  // keeps the sender it returns. Calling it in the body would make a new sender with each render.
  const [sendOnce] = useState(sendingOnce);
  const send = async (chat: string) => {
    // The message consists of the link alone, so the link must be open before anything is sent; if
    // opening fails, no message goes out.
    const content = playlistShareLink(await page.openLink());
    // The `client_id` is handed out by the kept sender and has to go along with the message.
    await sendOnce(chat, (client_id) => api.sendMessage({ chat, client_id, content }));
    void refreshPlaylists();
  };
  // Channel rows call the `sendTo` they are given, not `send`, and so share the busy flag, the
  // toast and the closing with the chat rows.
  return (
    <TargetSheet
      name={playlistDisplayName(playlist)}
      send={send}
      onClose={onClose}
      first={(sendTo, isBusy) =>
        channels?.map(({ id, name, avatar_url }) => (
          <button key={id} type="button" disabled={isBusy} onClick={() => sendTo(id)} className={ROW}>
            <Avatar id={id} avatarUrl={avatar_url} className="size-10" />
            <span className="min-w-0">
              <span className="block truncate text-row font-medium">{name}</span>
              <span className="flex items-center gap-1 text-small text-muted-foreground">
                <Megaphone aria-hidden size={13} />
                {t("Канал")}
              </span>
            </span>
          </button>
        ))
      }
    />
  );
}

/**
 * Sends the file's address and title, not the track's id. It passes no `first`, so only chats are
 * offered, and a text stands in when there are none.
 */
export function SendTrackSheet({ track, onClose }: { track: Track; onClose: () => void }) {
  const t = useT();
  const { file_url, title } = track;
  return (
    <TargetSheet
      name={title}
      noChatsText={t("Пока некуда отправлять — нет чатов.")}
      send={(chatId) => api.sendTrackToChat(chatId, { file_url, title })}
      onClose={onClose}
    />
  );
}
