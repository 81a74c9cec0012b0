/*
 * Draws the strips that show what goes with the next message: its sound, its way of sending, the
 * message being edited or the one being answered. Each reads its part of the composer's store and
 * clears just that part when closed. While a message is edited, the strips for sound, sending and
 * reply hide, but their values stay in the store and show again afterwards. A strip whose value or
 * row is absent draws nothing.
 */
import { BellOff, Play, Quote, Sparkles, Square } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import type { WindowState } from "@/components/conversation/state";
import { IconButton } from "@/components/kit";
import { listen } from "@/platform/cleanup";
import { translateInContext, useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { mediaUrl } from "@/server/api";
import { findChat } from "@/stores/chats";
import { lastMessageText, type Row } from "@/stores/conversation";
import { playSound } from "@/stores/notify";
import { ownProfile } from "@/stores/profile";
import { keepFocus } from "./pressing";
import { Strip } from "./Strip";

const PREVIEW_VOLUME = 0.9;

/**
 * Fields of an opened row win over the row's own; without them the spread of undefined adds
 * nothing.
 */
const readable = (row: Row): Row => ({ ...row, ...row.opened?.fields });

/** The sound that the message will bring. */
export function SoundChip({ state: { composer } }: { state: WindowState }) {
  const t = useT();
  const sound = useStore(composer, ({ chosenSound, editing }) => (editing ? null : chosenSound));
  if (!sound) return null;
  // The key on the sound's id gives another sound a fresh preview, and unmounting the old one
  // stops what it was playing.
  return (
    <Strip
      icon={<SoundPreview key={sound.id} url={mediaUrl(sound.url)} />}
      title={t("Со звуком")}
      closeLabel={t("Убрать звук")}
      onClose={() => composer.set((held) => ({ ...held, chosenSound: null }))}
    >
      <p className="truncate">{sound.name}</p>
    </Strip>
  );
}

/** After a failed send, the text goes out again without sound or with its effect, as before: says so. */
export function SendAsChip({ state: { composer } }: { state: WindowState }) {
  const t = useT();
  const sendAs = useStore(composer, (held) => (held.editing ? null : held.sendAs));
  if (!sendAs) return null;
  // Both may be set: the titles are then joined with a comma, and the icon is the one for silence.
  const titles = [
    sendAs.silent && translateInContext("sending", "Без звука"),
    sendAs.effect && t("С эффектом"),
  ];
  return (
    <Strip
      icon={sendAs.silent ? <BellOff size={18} /> : <Sparkles size={18} />}
      title={titles.filter(Boolean).join(", ")}
      closeLabel={t("Отправить как обычно")}
      onClose={() => composer.set((held) => ({ ...held, sendAs: null }))}
    />
  );
}

/** Plays until its end, or until anything is pressed. */
function SoundPreview({ url }: { url: string }) {
  const t = useT();
  const button = useRef<HTMLButtonElement>(null);
  const [isPlaying, setPlaying] = useState(false);
  // Playing follows the state: setting it to true starts the sound, and the cleanup stops it on a
  // second press, on a new url and on unmounting.
  useEffect(() => {
    if (!isPlaying) return;
    const end = () => setPlaying(false);
    const stopListening = listen(
      window,
      "pointerdown",
      ({ target }) => {
        // A press on the button itself is left to its click. Ended here, the state would already
        // be false by then, and the click would start the sound again.
        if (!button.current?.contains(target as Node)) end();
      },
      { capture: true },
    );
    const playing = playSound(url, { volume: PREVIEW_VOLUME, tap: true, onEnded: end });
    // The stop function comes through a promise, so a preview left before that resolves is still
    // stopped as soon as it does.
    return () => {
      stopListening();
      void playing.then((stop) => stop());
    };
  }, [isPlaying, url]);
  const Icon = isPlaying ? Square : Play;
  return (
    <IconButton
      ref={button}
      label={t(isPlaying ? "Остановить" : "Послушать")}
      {...keepFocus}
      onClick={() => setPlaying(!isPlaying)}
    >
      <Icon size={18} />
    </IconButton>
  );
}

/** The message that is being changed. */
export function EditChip({ state: { composer, conversation } }: { state: WindowState }) {
  const t = useT();
  const editing = useStore(composer, (held) => held.editing);
  // Subscribed to the list, so the strip follows changes of the row and goes when the row can't be
  // found.
  const row = useStore(conversation.list, () => (editing ? conversation.rowOf(editing) : undefined));
  if (!row) return null;
  return (
    <Strip
      title={t("Редактирование")}
      closeLabel={t("Отменить")}
      onClose={() => composer.set((held) => ({ ...held, editing: null }))}
    >
      <p className="truncate">{lastMessageText(readable(row))}</p>
    </Strip>
  );
}

/** The message that is being answered. */
export function ReplyChip({ state }: { state: WindowState }) {
  const t = useT();
  const { composer, conversation } = state;
  const replyTo = useStore(composer, (held) => (held.editing ? null : held.replyTo));
  const row = useStore(conversation.list, () => (replyTo ? conversation.rowOf(replyTo.key) : undefined));
  // A reply whose row can't be found stays in the composer; it just isn't shown.
  if (!replyTo || !row) return null;
  return (
    <Strip
      title={row.sender?.username || t("Ответ")}
      closeLabel={t("Отменить ответ")}
      onClose={() => composer.set((held) => ({ ...held, replyTo: null }))}
    >
      {replyTo.quote ? (
        <p className="line-clamp-2">
          <Quote size={12} aria-hidden className="mr-1 inline" />
          {replyTo.quote}
        </p>
      ) : (
        <p className="truncate">{lastMessageText(readable(row))}</p>
      )}
      {answersIdea(state, row) && (
        <p className="text-muted-foreground">{t("Ответ получит автор идеи — в своём «Долгом ящике»")}</p>
      )}
    </Strip>
  );
}

/** Administrators answer people's ideas in a chat of their own. */
function answersIdea({ chatId, conversation }: WindowState, { forwarded_from }: Row): boolean {
  // The conversation's own record serves when the chat isn't found in the store of chats.
  const chat = findChat(chatId) ?? conversation.record.get();
  const isIdeas = chat?.kind === "system" && chat.name === "Идеи"; // not translated: its name on the server
  // The note is for an administrator who answers a forwarded message in that chat; without any one
  // of the three it stays away.
  return isIdeas && Boolean(forwarded_from) && ownProfile.get()?.is_admin === true;
}
