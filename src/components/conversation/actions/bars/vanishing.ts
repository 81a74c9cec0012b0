import { messageBeside, rowId } from "@/components/conversation/row";
import type { WindowState } from "@/components/conversation/state";
import { DELETE_ANIMATION_MS, playDeleteAnimation, resetDeleteAnimation } from "@/components/media/vanishing";
import { after, Cleanup } from "@/platform/cleanup";
import { pendingDelete, type Row, rowsIn } from "@/stores/conversation";

type MarkedSet = "deletingIds" | "collapsingIds";

/**
 * Lets deleted messages leave the feed: an effect on each row, then the row closes up, then it goes. It plays for what
 * the user deletes and for what others have deleted; a deletion that is taken back gives the row back as it was. Until
 * undone.
 */
export function followDeletions({ chatId, conversation, marks }: WindowState): () => void {
  /** What ends the effect of each row that is leaving. */
  const playing = new Map<string, () => void>();

  const mark = (name: MarkedSet, key: string, isOn: boolean) =>
    marks.set((held) => {
      if (held[name].has(key) === isOn) return held;
      const next = new Set(held[name]);
      if (isOn) next.add(key);
      else next.delete(key);
      return { ...held, [name]: next };
    });

  const hasRest = ({ album_id }: Row, going: ReadonlySet<string>) =>
    Boolean(album_id) &&
    rowsIn(conversation.list.get()).some((other) => other.album_id === album_id && !going.has(other._key));

  const play = (row: Row, going: ReadonlySet<string>) => {
    const { _key: key } = row;
    const element = document.getElementById(rowId(row));
    const cleanup = new Cleanup();
    cleanup.add(() => {
      mark("deletingIds", key, false);
      mark("collapsingIds", key, false);
      resetDeleteAnimation(element);
    });
    if (element?.contains(document.activeElement)) {
      // the next message takes the focus: it would be lost with the deleted row
      (messageBeside(element, true) ?? messageBeside(element, false))?.focus({ preventScroll: true });
    }
    playDeleteAnimation(element);
    mark("deletingIds", key, true);
    // an album's row stays as long as one of its messages does
    if (!hasRest(row, going)) {
      cleanup.add(after(DELETE_ANIMATION_MS, () => mark("collapsingIds", key, true)));
    }
    playing.set(key, () => {
      playing.delete(key);
      cleanup.run();
    });
  };

  const follow = () => {
    const byKey = conversation.list.get()?.byKey;
    const hidden = conversation.hidden.get();
    const own = pendingDelete.get();
    const keys = [...conversation.leaving.get(), ...(own?.chatId === chatId ? own.keys : [])];
    const going = new Set(keys.filter((key) => byKey?.get(key) && !hidden.has(key)));
    for (const [key, end] of [...playing]) if (!going.has(key)) end();
    for (const key of going) if (!playing.has(key)) play(byKey!.get(key)!, going);
  };

  const cleanup = new Cleanup();
  for (const store of [pendingDelete, conversation.leaving, conversation.hidden, conversation.list]) {
    cleanup.add(store.subscribe(follow));
  }
  cleanup.add(() => {
    for (const end of [...playing.values()]) end();
  });
  return () => cleanup.run();
}
