/**
 * Words that the server refused where nobody can write any more: the post or the chat is gone, and a draft would lie
 * where nobody looks. They stand in the message that says so, also on the next page, until their author dismisses it.
 */
import { copyText } from "@/platform/files";
import { translate } from "@/platform/i18n";
import { newUuid } from "@/platform/ids";
import { toast } from "@/platform/toast";
import { returnToDraft } from "@/stores/drafts";
import { createHeld, type Letter } from "@/stores/outgoing";

type Words = Pick<Letter<{ text: string }>, "id" | "body">;

/** One toast for all lost texts: several would cover the page. */
const TOAST_ID = "lost-words";

let shown: readonly Words[] = [];

const words = createHeld<Words["body"]>("lost-words", (left) => {
  shown = [...shown, ...left];
  show(translate("Не отправлено"));
});

function show(reason: string): void {
  const text = shown.map(({ body }) => body.text).join("\n");
  const copy = () =>
    copyText(text).then(
      () => toast.success(translate("Скопировано")),
      // copying failed, and the press has closed the toast: it is shown again
      () => showLostWords(reason, text, { isKept: false }),
    );
  toast.error(reason, {
    id: TOAST_ID,
    description: text,
    duration: Number.POSITIVE_INFINITY,
    action: { label: translate("Скопировать"), onClick: () => void copy() },
    onDismiss: () => {
      words.remove(shown.map(({ id }) => id));
      shown = [];
    },
  });
}

/** Shows a text that can't go back anywhere. `isKept: false` writes nothing to the device. */
export function showLostWords(reason: string, text: string, options?: { isKept: boolean }): void {
  const lost = { id: newUuid(), line: "", body: { text } };
  shown = [...shown, lost];
  words.hold([lost], options);
  show(reason);
}

/** Puts an unsent text back into its draft, or shows it where that has no room for it. */
export function returnOrShow(...[place, text, rest]: Parameters<typeof returnToDraft>): void {
  if (!returnToDraft(place, text, rest)) showLostWords(translate("Не отправлено"), text);
}
