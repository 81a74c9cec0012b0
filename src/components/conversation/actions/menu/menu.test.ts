/*
 * Checks which actions a message offers in different situations, how the translation entry is
 * worded, and where the parts around a lifted message are placed. The menu cases start from an
 * ordinary direct chat and state only what differs. The placement cases work with plain numbers in
 * place of measured elements, so no page is needed.
 */
import { expect, it } from "vitest";
import type { Row } from "@/stores/conversation";
import { type MessageActionItem, messageActions, type Situation } from "./entries";
import { placeLifted } from "./place";

/**
 * Another person's sent text by default, since the reader in `menuOf` is "anna" and no `delivery`
 * is set.
 */
const message = (fields: Partial<Row> = {}): Row => ({
  id: "m",
  _key: "m",
  sender_id: "boris",
  created_at: "2026-01-01T12:00:00.000Z",
  content: "Привет",
  ...fields,
});
/**
 * The album holds just the shown message unless a case brings its own; `fields` is spread last so
 * that it can replace any default.
 */
function menuOf({ message: shown = message(), ...fields }: Partial<Situation>): MessageActionItem[] {
  const usual: Omit<Situation, "message" | "album"> = {
    ownId: "anna",
    kind: "direct",
    rights: [],
    isPinned: false,
    untranslatedShown: new Set(),
    mayWrite: true,
    isAtPointer: false,
  };
  return messageActions({ ...usual, album: [shown], message: shown, ...fields });
}

const TEXT = "copy selectText";
/**
 * Names are joined in menu order and compared as one string, so a case fails on a wrong order as
 * well as on a missing or extra action.
 */
const SENT_TEXT = `reply act ${TEXT} translate pin forward save viewers report deleteForMe`;
const own = (fields: Partial<Row> = {}) => message({ sender_id: "anna", ...fields });
/**
 * The content has to be null: `translateVoice` is offered only where there is no text.
 */
const voice = { content: null, voice_url: "/v" };

it.each<[string, Partial<Situation>, string]>([
  ["another's text", {}, `${SENT_TEXT} select`],
  ["another's text at the pointer", { isAtPointer: true }, `react ${SENT_TEXT} select`],
  [
    "another's text, with the right to delete",
    { kind: "group", rights: ["delete"] },
    `${SENT_TEXT} deleteForAll select`,
  ],
  [
    "an own text under way",
    { message: own({ delivery: { state: "sending" } }) },
    `reply ${TEXT} edit deleteForAll`,
  ],
  [
    "an own text among the saved ones",
    { message: own(), kind: "saved" },
    `reply ${TEXT} translate pin forward edit viewers deleteForMe deleteForAll select`,
  ],
  ["a secret text", { kind: "secret" }, `reply ${TEXT} pin viewers report deleteForMe select`],
  [
    "a voice message",
    { message: message(voice) },
    "reply act translateVoice pin forward save viewers report deleteForMe select",
  ],
  [
    "an own action, where nobody may write",
    { message: own({ action: { emoji: "😉", name: "", verb: "" } }), mayWrite: false },
    `${TEXT} pin forward save viewers deleteForMe deleteForAll select`,
  ],
  [
    "a film beside a song in an album",
    {
      message: message({ content: null, file_url: "/f", file_name: "Дача.MOV" }),
      album: [message(), message({ file_url: "/s", file_name: "Утро.mp3" })],
    },
    "reply act pin forward saveVideo save addToPlaylist viewers report deleteForMe select",
  ],
])("offers for %s what fits it", (_, situation, actions) =>
  expect(
    menuOf(situation)
      .map(({ action }) => action)
      .join(" "),
  ).toBe(actions),
);

// A translation equal to the original counts as none, so the entry still offers to translate.
it.each<[string, Partial<Row>, boolean, string]>([
  ["none yet", {}, false, "Перевести"],
  ["the same words", { translations: { ru: "Привет" } }, false, "Перевести"],
  ["one", { translations: { ru: "Hello" } }, false, "Показать оригинал"],
  ["one that isn't shown", { translations: { ru: "Hello" } }, true, "Показать перевод"],
])("names what it does with a translation: %s", (_, fields, isOriginalShown, label) => {
  // "m" is the `_key` that `message` gives, which is what the label looks up.
  const untranslatedShown = new Set(isOriginalShown ? ["m"] : []);
  const entries = menuOf({ message: message(fields), untranslatedShown });
  expect(entries.find(({ action }) => action === "translate")?.label).toBe(label);
});

const phone = { width: 390, height: 844, insetTop: 47, insetBottom: 34, textScale: 1 };
/**
 * Six items and a divider make a menu of 6 * 44 + 12 + 9 = 285 pixels.
 */
const needs = { isOwn: false, items: 6, hasDivider: true, reactions: 6 };
const bubble = (top: number, height = 60) => ({ top, left: 12, width: 200, height });

it("lifts a message no further than its menu and the reactions need", () => {
  // The top may lie between 115 (47 + 12 + 48 + 8) and 445 (505 less the bubble's 60), so 300
  // stays. The bar is 56 above it, and the menu starts at 300 + 60 + 8.
  expect(placeLifted(bubble(300), phone, needs)).toMatchObject({
    top: 300,
    barTop: 244,
    barLeft: 12,
    menuTop: 368,
    clipped: false,
  });
  // above the menu at the lower edge, below the reactions at the upper one
  const low = placeLifted(bubble(780), phone, needs);
  expect(low.menuTop + 6 * 44 + 12 + 9).toBe(844 - 34 - 12);
  expect(placeLifted(bubble(-500), phone, needs).barTop).toBe(47 + 12);
  // The bubble ends at 178 + 200 = 378, and both the menu and the bar must end there too.
  const own = placeLifted({ ...bubble(300), left: 178 }, phone, { ...needs, isOwn: true });
  expect([own.menuLeft + own.menuW, own.barLeft + own.barW]).toEqual([378, 378]);
});

it("shows a part of a tall message, and lets a long menu scroll", () => {
  // Between 115 and 505 there is room for 390 of the 900 pixels, so the menu starts at 513 and
  // ends at 798, the lower margin.
  const tall = placeLifted(bubble(100, 900), phone, needs);
  expect([tall.clipped, tall.top, tall.menuTop + 285]).toEqual([true, 115, 798]);
  const small = { ...phone, width: 330, height: 600 };
  // Fourteen items need 637 pixels, more than the screen has. The copy shrinks to its minimum of
  // 40 and the menu gets the 391 that remain below 163.
  const crowded = placeLifted(bubble(100), small, { ...needs, items: 14 });
  expect([crowded.height, crowded.menuTop + crowded.menuMaxHeight]).toEqual([40, 600 - 34 - 12]);
  // the reactions move together where there is no room for all of them
  expect([crowded.barLeft, crowded.barW]).toEqual([12, 306]);
});
