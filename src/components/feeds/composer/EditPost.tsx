/*
 * Edits the text of a post, whether it is already published or still being delivered. The post's
 * text becomes markup for the field, and each change is kept in the drafts store, so an edit that
 * was merely closed can go on later. Saving turns the markup back into text and entities, and
 * either rewrites the waiting post or edits the published one. If the post disappears meanwhile,
 * changed words move to the composer's draft.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { shownOf } from "@/components/conversation/row";
import {
  Button,
  Dialog,
  DialogContent,
  DialogFooter,
  DialogTitle,
  TextArea,
  useBusy,
} from "@/components/kit";
import { translate } from "@/platform/i18n";
import {
  type EditableMarkup,
  entitiesToMarkup,
  type MarkupResult,
  moveRanges,
  parseMarkupKeepingEntities,
  trimmedEmojiRanges,
} from "@/platform/markup";
import { useStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { editMessage, type Row } from "@/stores/conversation";
import { type HalfEdit, inheritEdit, keepEdit, leftEdit } from "@/stores/drafts";
import { publisher } from "@/stores/feeds";
import type { PostDesk } from "./PostDesk";

export interface EditPostProps {
  /** The desk of the post's feed. */
  desk: PostDesk;
  postKey: string;
  onClose: () => void;
}

/**
 * Trimming shifts positions, so the emoji ranges are worked out anew for the trimmed text.
 */
const readWords = ({ markup, custom }: EditableMarkup): MarkupResult =>
  parseMarkupKeepingEntities(markup.trim(), trimmedEmojiRanges(markup, custom));

/** The text to edit. Posts are published as typed: signs that now look like marks must stay signs. */
function openText({ content, entities, delivery }: Row): { words: EditableMarkup; isPlain: boolean } {
  const text = content ?? "";
  const words = entitiesToMarkup(text, entities);
  // True for a post still in delivery, and for one without entities whose text would come out
  // different if read as markup. Saving then sends the text literally.
  const isPlain = delivery !== undefined || (!entities?.length && readWords(words).text !== text.trim());
  return { words, isPlain };
}

const wordsOf = ({ text: markup, ranges }: HalfEdit): EditableMarkup => ({ markup, custom: [...ranges] });

/** Changes the text of a published post. */
export default function EditPost({ desk, postKey, onClose }: EditPostProps) {
  const { feed } = desk;
  const post = useStore(feed.posts.list, (list) => list?.byKey.get(postKey));
  // Fixed at the first render: the original to compare with must not move when the post updates in
  // the list.
  const [begun] = useState(() => post && openText(shownOf(post)));
  // The name under which the edit is kept: the id of a published post, or the key of one that is
  // still in delivery.
  const [place] = useState(() => (post && !post.delivery ? post.id : postKey));
  const [words, setWords] = useState(() => {
    // an edit that was closed without saving, or with the page, goes on
    const left = leftEdit(place);
    return left ? wordsOf(left) : (begun?.words ?? { markup: "", custom: [] });
  });
  useEffect(() => inheritEdit(place, (left) => setWords(wordsOf(left))), [place]);
  const [isSaving, run] = useBusy();
  const isBlank = !words.markup.trim();
  // Spaces at either end don't make a change.
  const isChanged = words.markup.trim() !== begun?.words.markup.trim();

  useEffect(() => {
    // Typing the original text again also drops the kept edit.
    keepEdit(place, isChanged ? { id: place, text: words.markup, ranges: words.custom } : null);
  }, [place, words, isChanged]);
  // For cancelling and for a finished save: the kept edit is dropped. Dismissing the dialog calls
  // `onClose` alone, which leaves the edit to be resumed.
  const end = () => {
    keepEdit(place, null);
    onClose();
  };

  const isGone = post === undefined;
  // Sees the latest words though the effect below depends on `isGone` alone; otherwise each
  // keystroke would have to re-run that effect.
  const leave = useEffectEvent(() => {
    if (isChanged && !isBlank) {
      desk.addText(words.markup);
      toast(translate("Пост удалили — ваш текст остался в черновике"));
    }
    end();
  });
  useEffect(() => {
    if (isGone) leave();
  }, [isGone]);

  const savePostEdit = () => {
    if (isBlank) return;
    if (!isChanged) return end();
    void run(async () => {
      // A post without a delivery has arrived. For one with a delivery, a rewrite of the waiting
      // text is tried first, and a falsy result means that the published message has to be edited.
      const hasArrived = !post?.delivery || !publisher.rewrite(feed, postKey, words.markup.trim());
      const changed = begun?.isPlain ? { text: words.markup.trim(), entities: [] } : readWords(words);
      // If this rejects, `end` isn't reached: the dialog stays open and the edit stays kept.
      if (hasArrived) await editMessage(feed.chatId, postKey, changed);
      end();
    }, "Не удалось изменить");
  };
  // While a save is running, attempts to dismiss the dialog are ignored.
  return (
    <Dialog open onOpenChange={() => isSaving || onClose()}>
      <DialogContent withClose={false}>
        <DialogTitle>{translate("Изменить пост")}</DialogTitle>
        <TextArea
          rows={5}
          autoFocus
          value={words.markup}
          onChange={({ target: { value, selectionEnd } }) =>
            setWords((held) => ({
              markup: value,
              custom: [...moveRanges(held.custom, held.markup, value, selectionEnd)],
            }))
          }
          aria-label={translate("Изменить пост")}
          className="min-h-32"
        />
        {feed.isWall && (
          <p className="text-small text-muted-foreground">
            {translate("Пост можно изменить в течение суток после публикации.")}
          </p>
        )}
        <DialogFooter>
          <Button variant="secondary" disabled={isSaving} onClick={end}>
            {translate("Отмена")}
          </Button>
          <Button disabled={isSaving || isBlank} onClick={savePostEdit}>
            {translate(isSaving ? "Сохраняю…" : "Сохранить")}
          </Button>
        </DialogFooter>
      </DialogContent>
    </Dialog>
  );
}
