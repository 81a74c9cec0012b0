/*
 * Holds the page's messages in its three languages. main.ts takes one set by the language of the
 * link and looks up the key of the current status in it; `click` labels the button beside the
 * message instead. `satisfies` demands a set for each PageLanguage, yet keeps the exact keys,
 * which a plain type annotation would widen to string.
 */
import type { PageLanguage } from "./options";

/** The page has none of the client's code, and so no dictionaries either. */
// not translated
export const TEXTS = {
  ru: {
    click: "Включить звук",
    noClick: "Браузер не даёт играть звук без нажатия",
    reconnect: "Нет связи с OVK, переподключаюсь…",
    waiting: "OVK: ждём звонка — включите «Трансляция в OBS» в настройках звонка",
    failed: "Не удалось соединиться с OVK",
    connecting: "OVK: соединяемся…",
    noKey: "Нет ключа в ссылке — скопируйте ссылку в OVK заново",
    revoked: "Ссылка больше не работает — скопируйте новую в OVK",
    badKey: "Ссылка неверная — скопируйте её в OVK заново",
  },
  en: {
    click: "Enable sound",
    noClick: "The browser won't play sound without a click",
    reconnect: "No connection to OVK, reconnecting…",
    waiting: "OVK: waiting for the call — turn on “Stream to OBS” in the call settings",
    failed: "Couldn't connect to OVK",
    connecting: "OVK: connecting…",
    noKey: "No key in the link — copy the link in OVK again",
    revoked: "This link no longer works — copy a new one in OVK",
    badKey: "Invalid link — copy it in OVK again",
  },
  ko: {
    click: "소리 켜기",
    noClick: "클릭하지 않으면 브라우저가 소리를 재생하지 않아요",
    reconnect: "OVK 연결이 끊겼어요. 다시 연결하는 중…",
    waiting: "OVK: 통화를 기다리는 중 — 통화 설정에서 ‘OBS로 방송’을 켜세요",
    failed: "OVK에 연결하지 못했어요",
    connecting: "OVK: 연결하는 중…",
    noKey: "링크에 키가 없어요. OVK에서 링크를 다시 복사하세요",
    revoked: "더 이상 쓸 수 없는 링크예요. OVK에서 새 링크를 복사하세요",
    badKey: "잘못된 링크예요. OVK에서 다시 복사하세요",
  },
} satisfies Record<PageLanguage, Record<string, string>>;

/**
 * The Russian set decides which keys exist. A new message belongs in all three, since the same key
 * is looked up in whichever set the link picked.
 */
export type TextKey = keyof (typeof TEXTS)["ru"];
