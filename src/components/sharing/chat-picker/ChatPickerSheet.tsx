import { Megaphone, Users } from "lucide-react";
import { type KeyboardEvent, useEffect, useState } from "react";
import {
  Avatar,
  Button,
  classes,
  Dialog,
  DialogContent,
  DialogTitle,
  IconButton,
  Input,
  MaskIcon,
  TextArea,
  useBusy,
  useOwnClose,
} from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { useKeyboardInset } from "@/platform/viewport";
import { api } from "@/server/api";
import { awaitRefresh, chatList, isChatListKnown } from "@/stores/chats";
import { sendingOnce } from "@/stores/forwarding";
import { ownProfile } from "@/stores/profile";
import { type ForwardTarget, forwardTargets, type TargetKind } from "./targets";

export type PickedTarget = Pick<ForwardTarget, "id" | "title" | "kind">;

export interface ChatPickerSheetProps {
  open: boolean;
  title: string;
  /** What the sheet itself sends when neither `onPick` nor `onSend` is given. */
  text?: string;
  onClose: () => void;
  /** One target is picked, then the sheet closes. */
  onPick?: (id: string, title: string, kind: TargetKind) => void;
  /** Several targets are picked and sent to at once; false, or a failure, keeps the sheet open. */
  onSend?: (targets: PickedTarget[], comment: string) => unknown;
  /** Also the channels where the user may publish. */
  includeChannels?: boolean;
  excludeChatId?: string;
  includeWall?: boolean;
  onShareToWall?: () => void;
  onShareOutside?: () => void;
}

/** More targets than this get a search field. */
const MAX_WITHOUT_SEARCH = 6;
const MAX_COMMENT_LENGTH = 4000;

type ListOptions = Pick<ChatPickerSheetProps, "includeChannels" | "includeWall" | "excludeChatId">;

const NO_CHANNELS: ReadonlySet<string> = new Set();

/** The channels where the user may publish: the chat list names all that one reads. */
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
      () => {}, // the chats are there all the same
    );
    return () => {
      isShown = false;
    };
  }, [isWanted]);
  return channels;
}

/** null while there is no list to show. */
function useTargets({ includeChannels, includeWall, excludeChatId }: ListOptions) {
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

  const targets =
    isKnown && myId
      ? forwardTargets(chats, myId, includeChannels, excludeChatId).filter(
          ({ id, kind }) => kind !== "channel" || channels.has(id),
        )
      : null;
  const wall: ForwardTarget = { id: "wall", title: t("Стена"), kind: "wall" };
  return {
    targets: targets && includeWall ? [wall, ...targets] : targets,
    hasFailed: !isKnown && failedAttempt === attempt,
    retry: () => setAttempt(attempt + 1),
  };
}

const hasFinePointer = () => matchMedia("(pointer: fine)").matches;

/** Focusing the search field would bring up a phone's keyboard over the list. */
function keepKeyboardDown(event: Event): void {
  if (hasFinePointer()) return;
  event.preventDefault();
  (event.currentTarget as HTMLElement).focus();
}

/** Asks where something is to go: one chat, or several with a comment. */
export default function ChatPickerSheet(props: ChatPickerSheetProps) {
  const keyboardHeight = useKeyboardInset();
  const room = `var(--app-height, 100dvh) - ${keyboardHeight}px + var(--sab) - var(--sat) - 12px`;
  return (
    <Dialog open={props.open} onOpenChange={(isOpen) => !isOpen && props.onClose()}>
      <DialogContent
        withClose={false}
        onOpenAutoFocus={keepKeyboardDown}
        className="flex flex-col gap-0 overflow-hidden p-0 pb-0 wide:p-0"
        style={{ maxHeight: keyboardHeight > 0 ? `min(75dvh, ${room})` : "75dvh" }}
      >
        <Picker {...props} />
      </DialogContent>
    </Dialog>
  );
}

/** Mounted with each opening: nothing of the last one is left. */
function Picker(props: ChatPickerSheetProps) {
  const { text = "", onClose, onPick, onSend } = props;
  const t = useT();
  const { targets, hasFailed, retry } = useTargets(props);
  const [query, setQuery] = useState("");
  const [selection, setSelection] = useState<ForwardTarget[]>([]);
  const [isBusy, run] = useBusy();
  const [sendOnce] = useState(sendingOnce);
  const close = useOwnClose(onClose);

  const sendText = async ({ id, title, kind }: ForwardTarget) => {
    if (!text) return;
    await run(async () => {
      await sendOnce(id, (client_id) => api.sendMessage({ chat: id, client_id, content: text }));
      toast.success(kind === "saved" ? t("Добавлено в избранное") : t("Отправлено: {title}", { title }));
      close();
    }, "Не удалось отправить");
  };
  const choose = (target: ForwardTarget) => {
    if (onSend) {
      setSelection((chosen) =>
        chosen.some(({ id }) => id === target.id)
          ? chosen.filter(({ id }) => id !== target.id)
          : [...chosen, target],
      );
    } else if (onPick) {
      onPick(target.id, target.title, target.kind);
      onClose();
    } else void sendText(target);
  };
  const sendSelection = (comment: string) =>
    run(async () => {
      const picked = selection.map(({ id, title, kind }) => ({ id, title, kind }));
      try {
        if ((await onSend?.(picked, comment.trim())) !== false) close();
      } catch {
        // whoever sends says what went wrong; selection and comment stay for another try
      }
    });

  const wanted = query.trim().toLowerCase();
  const found = targets?.filter(({ title }) => title.toLowerCase().includes(wanted));
  const note =
    (targets === null && t("Загрузка…")) ||
    (targets?.length === 0 && t("Пока некуда отправлять — нет переписок.")) ||
    (found?.length === 0 && t("Ничего не нашлось"));

  return (
    <>
      <header className="shrink-0 px-5 pt-2.5 pb-3 wide:pt-5">
        <span className="mx-auto mb-3 block h-1 w-9 rounded-pill bg-ink/20 wide:hidden" aria-hidden />
        <DialogTitle className="text-center wide:text-left">{props.title}</DialogTitle>
        {targets && targets.length > MAX_WITHOUT_SEARCH && (
          <Input
            type="search"
            placeholder={t("Поиск по чатам")}
            aria-label={t("Поиск по чатам")}
            value={query}
            onChange={(event) => setQuery(event.target.value)}
            className="mt-3"
          />
        )}
      </header>
      <div className="focus-inside min-h-24 flex-1 overflow-y-auto overscroll-contain px-2">
        {hasFailed ? (
          <div className="grid justify-items-center gap-3 py-6 text-row text-muted-foreground">
            {t("Не удалось загрузить чаты")}
            <Button variant="secondary" onClick={retry}>
              {t("Повторить")}
            </Button>
          </div>
        ) : note ? (
          <p className="px-4 py-8 text-center text-row text-muted-foreground">{note}</p>
        ) : (
          found?.map((target) => (
            <TargetRow
              key={target.id}
              target={target}
              isSelected={onSend ? selection.some(({ id }) => id === target.id) : undefined}
              isDisabled={isBusy}
              onChoose={() => choose(target)}
            />
          ))
        )}
      </div>
      {selection.length > 0 ? (
        <CommentBar count={selection.length} isBusy={isBusy} onSend={sendSelection} />
      ) : (
        <Exits {...props} />
      )}
    </>
  );
}

/** The same signs as in the chat list. */
const SIGNS = {
  wall: <MaskIcon name="navWall" size={17} />,
  saved: <MaskIcon name="navSaved" size={17} />,
  channel: <Megaphone size={17} />,
  group: <Users size={17} />,
};

function TargetPicture({ target: { id, kind, peerId, avatar } }: { target: ForwardTarget }) {
  if (kind === "direct" || avatar) {
    return <Avatar id={peerId ?? id} avatarUrl={avatar} className="size-8" />;
  }
  const ground = kind === "saved" ? "bg-accent text-accent-foreground" : "bg-surface-4 text-foreground";
  return (
    <span className={classes("grid size-8 shrink-0 place-items-center rounded-avatar", ground)}>
      {SIGNS[kind]}
    </span>
  );
}

function TargetRow(props: {
  target: ForwardTarget;
  /** Absent where a tap picks at once. */
  isSelected?: boolean;
  isDisabled: boolean;
  onChoose: () => void;
}) {
  const { target, isSelected } = props;
  return (
    <button
      type="button"
      aria-pressed={isSelected}
      disabled={props.isDisabled}
      onClick={props.onChoose}
      className="flex min-h-12 w-full items-center gap-3 rounded-input px-3 py-2 text-left hover:bg-surface-3 active:bg-surface-3 disabled:opacity-50"
    >
      <TargetPicture target={target} />
      <span className="min-w-0 flex-1 truncate text-row font-medium">{target.title}</span>
      {isSelected !== undefined && (
        <span
          className={classes(
            "grid size-[22px] shrink-0 place-items-center rounded-pill border-2",
            isSelected ? "border-primary bg-primary text-primary-foreground" : "border-ink/25",
          )}
        >
          {isSelected && (
            <svg viewBox="0 0 12 12" className="size-3 fill-none stroke-current stroke-2" aria-hidden>
              <path d="M2.5 6.5 5 9l4.5-5.5" strokeLinecap="round" strokeLinejoin="round" />
            </svg>
          )}
        </span>
      )}
    </button>
  );
}

function CommentBar(props: { count: number; isBusy: boolean; onSend: (comment: string) => void }) {
  const { count, isBusy, onSend } = props;
  const t = useT();
  const [comment, setComment] = useState("");
  const sendOnEnter = (event: KeyboardEvent) => {
    const isPlainEnter = event.key === "Enter" && !event.shiftKey && !event.nativeEvent.isComposing;
    if (!isPlainEnter || !hasFinePointer()) return;
    event.preventDefault();
    onSend(comment);
  };
  return (
    <footer className="flex shrink-0 items-end gap-2 border-t border-divider px-4 pt-3 pb-[calc(var(--sab)+12px)]">
      <TextArea
        rows={1}
        maxLength={MAX_COMMENT_LENGTH}
        placeholder={t("Добавить комментарий…")}
        aria-label={t("Комментарий")}
        value={comment}
        onChange={(event) => setComment(event.target.value)}
        onKeyDown={sendOnEnter}
        className="max-h-32 min-h-10"
      />
      <IconButton
        variant="primary"
        label={count > 1 ? t("Отправить в чаты: {n}", { n: count }) : t("Отправить")}
        disabled={isBusy}
        onClick={() => onSend(comment)}
        className={count > 1 ? "inline-flex w-auto items-center justify-center gap-1.5 px-3.5" : undefined}
      >
        <MaskIcon name="send" size={18} />
        {count > 1 && <span className="figures text-row font-semibold">{count}</span>}
      </IconButton>
    </footer>
  );
}

function Exits({ onShareToWall, onShareOutside, onClose }: ChatPickerSheetProps) {
  const t = useT();
  const leaveTo = (open: () => void) => () => {
    onClose();
    open();
  };
  if (!onShareToWall && !onShareOutside) {
    return <div className="h-[calc(var(--sab)+16px)] shrink-0" />;
  }
  return (
    <footer className="grid shrink-0 gap-2 border-t border-divider px-4 pt-3 pb-[calc(var(--sab)+16px)]">
      {onShareToWall && (
        <Button variant="secondary" onClick={leaveTo(onShareToWall)}>
          <MaskIcon name="navWall" size={17} />
          {t("Опубликовать на Стене")}
        </Button>
      )}
      {onShareOutside && (
        <Button variant="secondary" onClick={leaveTo(onShareOutside)}>
          <MaskIcon name="share" size={[11, 12]} />
          {t("Поделиться за пределами OVK")}
        </Button>
      )}
    </footer>
  );
}
