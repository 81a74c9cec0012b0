import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";
import { languageOf, translateText } from "../translator";

const LONGEST_TEXT = 10_000;

/** Translates what the translator dialog sends: foreign texts for the user, the user's own for the other side. */
export function liveText(api: Api, _service: Service): void {
  api.post("/live/text/", async (c) => {
    callerOf(c);
    const body = await bodyOf(c);
    const text = textOf(body, "text").trim();
    const own = textOf(body, "to") || "ru";
    const other = textOf(body, "other") || "en";
    if (text === "") refuse(400, "Нечего переводить");
    if (text.length > LONGEST_TEXT) refuse(400, "Текст слишком длинный для перевода");
    const from = textOf(body, "from") || languageOf(text, [own, other]);
    const to = from === own ? other : own;
    return c.json({ translation: translateText(text, to, from), from, to });
  });
}
