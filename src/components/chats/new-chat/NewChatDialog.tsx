/*
 * Holds the state of the new chat dialog and shows one of three panels by form.mode. The panels
 * get the shared form and send partial changes back through change. Picking a person goes through
 * startWith and making a group or channel through create; both wait for an answer and then hand
 * the chat to open, which does nothing if the dialog was closed meanwhile. The form lives here and
 * not in the panels, so it outlasts a change of tab.
 */
import { Tabs } from "radix-ui";
import { useEffect, useMemo, useRef, useState } from "react";
import { Button, classes, Dialog, DialogContent, DialogHeader, DialogTitle } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { useNarrowScreen } from "@/platform/viewport";
import { useOwnProfile } from "@/stores/profile";
import { ChannelPanel } from "./ChannelPanel";
import { type Created, connectChannel, createChannel, createGroup, FEWEST_MEMBERS } from "./creating";
import { useDialogSearch } from "./dialog-search";
import { startDirectChat } from "./direct-chat";
import { FindPanel } from "./FindPanel";
import { EMPTY_FORM, type Form, type Mode } from "./form";
import { GroupPanel } from "./GroupPanel";
import type { NewChatProps } from "./NewChatButton";
import { groupCandidates } from "./people";

/**
 * Every Mode needs an entry: the title is looked up with find and a non-null assertion, so a
 * missing one would throw while rendering.
 */
const MODES: ReadonlyArray<{ mode: Mode; label: string; title: string }> = [
  { mode: "user", label: "Личный", title: "Найти" },
  { mode: "group", label: "Группа", title: "Новая группа" },
  { mode: "channel", label: "Канал", title: "Новый канал" },
];

/**
 * The keys double as the values of busy. Two of them, channel and link, belong to the same tab.
 */
const CREATE = { group: createGroup, channel: createChannel, link: connectChannel };

/** Room at the lower edge for the last element of the panel. */
const BOTTOM_ROOM = {
  padding: "pb-[calc(var(--sab)+20px)] wide:pb-6",
  margin: "mb-[calc(var(--sab)+20px)] wide:mb-6",
};

interface NewChatDialogProps extends NewChatProps {
  open: boolean;
  onClose: () => void;
}

/** Finds people and channels, makes groups and channels. Closes once it opened a chat. */
export default function NewChatDialog(props: NewChatDialogProps) {
  const { userId, username, participantsOf, onClose, onChatCreated, onSelectChat } = props;
  const newest = useStore(props.chats);
  const isOpen = props.open;
  const t = useT();
  const isNarrow = useNarrowScreen();
  const ownProfile = useOwnProfile();
  const [form, setForm] = useState(EMPTY_FORM);
  const [busy, setBusy] = useState<keyof typeof CREATE | null>(null);
  const [startingId, setStartingId] = useState<string | null>(null);
  /** Held still while people are picked: a message that comes would move somebody else under the finger. */
  const [chats, setChats] = useState(newest);
  // Setting state while rendering makes React render again at once, before the panels see the old
  // list. The first comparison ends the loop. An empty list is replaced even in the group tab, so
  // chats that load late still turn up there.
  if (chats !== newest && (chats.length === 0 || !isOpen || form.mode !== "group")) setChats(newest);
  const finds = useDialogSearch(form.text, form.mode === "user");
  const candidates = useMemo(
    () => (form.mode === "group" ? groupCandidates(chats, participantsOf, userId) : []),
    [form.mode, chats, participantsOf, userId],
  );
  // A ref, because startWith and create go on after an await with the values of an old render,
  // where isOpen would still be true.
  const isWatched = useRef(isOpen);
  useEffect(() => {
    isWatched.current = isOpen;
    // Runs on unmounting too, so an answer that comes after that opens nothing.
    return () => {
      isWatched.current = false;
    };
  }, [isOpen]);

  // Merges into the newest form rather than the rendered one, so two changes to different fields
  // before the next render both survive.
  const change = (changes: Partial<Form>) => setForm((held) => ({ ...held, ...changes }));

  /** Not after the dialog was closed: the user is reading something else by now. */
  const open: typeof onSelectChat = (...chat) => {
    if (!isWatched.current) return;
    onClose();
    onSelectChat(...chat);
  };

  // One person at a time: further picks are ignored until this one is done. The guarded open
  // stands in for onSelectChat, while onChatCreated is passed on as it is.
  const startWith = async (personId: string) => {
    if (startingId) return;
    setStartingId(personId);
    await startDirectChat(personId, { onChatCreated, onSelectChat: open });
    setStartingId(null);
  };

  // Enter in a field gets here without the button, so the busy check can't be left to its disabled
  // state. The three makers answer a failed request with null instead of throwing, so busy is
  // cleared then too.
  const create = async (what: keyof typeof CREATE) => {
    if (busy) return;
    setBusy(what);
    const created: Created | null = await CREATE[what](form);
    setBusy(null);
    // Nothing was made: the form stays as typed for another try.
    if (!created) return;
    // Done even if the dialog was closed meanwhile, or the next opening would show the data of a
    // group that exists already. It resets the tab as well.
    setForm(EMPTY_FORM);
    // Not guarded like open: the new chat exists whether or not anybody still looks at the dialog.
    onChatCreated();
    open(...created);
  };

  // Without preventDefault Radix would move the focus to its own choice after this. A panel
  // without a search field leaves it to Radix.
  const focusSearch = (event: Event) => {
    // on a phone the keyboard would cover half of what there is to read
    if (isNarrow || !(event.target instanceof HTMLElement)) return;
    const field = event.target.querySelector<HTMLInputElement>("[type=search]");
    if (!field) return;
    event.preventDefault();
    // Text kept from the last time is selected, so typing replaces it.
    field.select();
  };

  // The key on Tabs.Content mounts it anew for each mode, so a panel doesn't inherit the scroll
  // position of the last one. The group's button stands outside the scrolling part and stays in
  // view; it carries the bottom room as a margin, where the other modes have it as padding inside.
  return (
    <Dialog open={isOpen} onOpenChange={onClose}>
      <DialogContent
        onOpenAutoFocus={focusSearch}
        className="flex h-[43.75rem] flex-col gap-4 overflow-clip pb-0 wide:h-[41.25rem] wide:pb-0"
      >
        <DialogHeader>
          <DialogTitle>{t(MODES.find(({ mode }) => mode === form.mode)!.title)}</DialogTitle>
        </DialogHeader>
        <Tabs.Root
          value={form.mode}
          onValueChange={(mode) => change({ mode: mode as Mode })}
          className="flex min-h-0 flex-1 flex-col"
        >
          <Tabs.List className="mb-1 flex shrink-0 flex-wrap gap-1 rounded-[min(var(--control-corner),1.375rem)] bg-surface-4 p-1">
            {MODES.map(({ mode, label }) => (
              <Tabs.Trigger
                key={mode}
                value={mode}
                className="touch-area min-h-8 flex-1 basis-auto rounded-control px-[min(0.5rem,2vw)] text-row font-medium whitespace-nowrap text-muted-foreground transition-colors data-[state=active]:lift-1 data-[state=active]:bg-card data-[state=active]:text-foreground"
              >
                {t(label)}
              </Tabs.Trigger>
            ))}
          </Tabs.List>
          <Tabs.Content
            value={form.mode}
            key={form.mode}
            tabIndex={-1}
            className={classes(
              "-mx-edge min-h-0 flex-1 overflow-y-auto overscroll-contain px-edge pt-3 wide:-mx-6 wide:px-6",
              form.mode !== "group" && BOTTOM_ROOM.padding,
            )}
          >
            {form.mode === "user" && (
              <FindPanel
                form={form}
                change={change}
                finds={finds}
                ownName={username || ownProfile?.username}
                startingId={startingId}
                onPerson={startWith}
                onChannel={({ id, name }) => open(id, name, "channel")}
              />
            )}
            {form.mode === "group" && (
              <GroupPanel
                form={form}
                change={change}
                finds={finds}
                candidates={candidates}
                userId={userId}
                onCreate={() => create("group")}
              />
            )}
            {form.mode === "channel" && (
              <ChannelPanel
                form={form}
                change={change}
                busy={busy === "group" ? null : busy}
                onCreate={() => create("channel")}
                onConnect={() => create("link")}
              />
            )}
          </Tabs.Content>
          {form.mode === "group" && (
            <Button
              busy={busy === "group"}
              disabled={form.members.length < FEWEST_MEMBERS}
              onClick={() => create("group")}
              className={classes("mt-3", BOTTOM_ROOM.margin)}
            >
              {t("Создать группу ({n})", { n: form.members.length })}
            </Button>
          )}
        </Tabs.Root>
      </DialogContent>
    </Dialog>
  );
}
