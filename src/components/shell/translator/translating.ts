import { currentLanguage, translate } from "@/platform/i18n";
import { readStored, writeStored } from "@/platform/storage";
import { createStore } from "@/platform/store";
import { api } from "@/server/api";
import { isOffered } from "./languages";

interface Translation {
  translation: string;
  from: string;
  to: string;
}

interface Translator {
  text: string;
  /** The last answer; stays in view while the next one is on its way. */
  result: Translation | null;
  error: string;
  isBusy: boolean;
  /** The text's language; empty lets the server recognise it. */
  from: string;
  /** The other person's language; empty until somebody chooses one. */
  peer: string;
}

const FROM_KEY = "velk:translate-from";
const PEER_KEY = "velk:translate-peer";

function storedLanguage(key: string): string {
  const code = readStored(key);
  return isOffered(code) ? code : "";
}

/** Outlives the dialog: text and result are there again at the next opening. */
export const translator = createStore<Translator>({
  text: "",
  result: null,
  error: "",
  isBusy: false,
  from: storedLanguage(FROM_KEY),
  peer: storedLanguage(PEER_KEY),
});

const change = (fields: Partial<Translator>) => translator.set((state) => ({ ...state, ...fields }));

/** The language to translate the user's texts into: unless chosen, one that isn't the interface's. */
export const peerLanguage = ({ peer }: Translator): string =>
  peer || (currentLanguage() === "en" ? "ru" : "en");

/** Only the latest request may show its answer. */
let latest = 0;

export async function translateText(text: string): Promise<void> {
  const trimmed = text.trim();
  if (!trimmed) return;
  latest += 1;
  const request = latest;
  change({ isBusy: true, error: "" });
  const { from } = translator.get();
  const other = peerLanguage(translator.get());
  try {
    const reply = await api.liveText({
      text: trimmed,
      to: currentLanguage(),
      other,
      from: from || undefined,
    });
    if (!reply.translation) throw new Error();
    const { translation, from: source = "", to = "" } = reply;
    if (request === latest) change({ isBusy: false, result: { translation, from: source, to } });
  } catch (error) {
    if (request !== latest) return;
    const reason = error instanceof Error && error.message;
    change({ isBusy: false, result: null, error: reason || translate("Не удалось перевести") });
  }
}

export const setText = (text: string): void => change({ text });

/** Replaces the text in the dialog and translates it. */
export function translateGiven(text: string): void {
  setText(text);
  void translateText(text);
}

export function chooseLanguage(which: "from" | "peer", code: string): void {
  writeStored(which === "from" ? FROM_KEY : PEER_KEY, code, "device");
  change({ [which]: code });
  void translateText(translator.get().text);
}
