/*
 * Holds a fixed table of sample accounts keyed by login, and sign-in data for three of them.
 * `satisfies` checks PEOPLE against SamplePerson without widening it, so the literal keys survive
 * and Login can be derived from them. FRIENDS is checked against Login in turn, so an entry there
 * has to name a key of PEOPLE. Nothing runs here beyond building constants; other files use Login
 * to index their maps of account ids, and a misspelt login then fails to compile.
 */
import type { Look } from "./drawings";

/**
 * Checks the entries of PEOPLE but is not their type: each entry keeps its own literal type. An
 * entry without `look` or `language` therefore lacks that property altogether, and code that reads
 * those over arbitrary logins has to treat the entry as a SamplePerson first.
 */
export interface SamplePerson {
  /**
   * The name on display, not the key to look somebody up by. It may hold spaces and Cyrillic or
   * Korean letters, so it has to be encoded before it goes into a URL, as linkTalk does for sonya.
   */
  username: string;
  /**
   * Required, but may be empty, as mama's is.
   */
  bio: string;
  /**
   * Entries write it as "#" and six hex digits. The type is a plain string, so the compiler won't
   * catch another notation.
   */
  aura_color: string;
  /**
   * An empty string stands for no text, as with timur; leaving the key out does not compile.
   */
  aura_text: string;
  /**
   * Set for mina, emma and jiho, as "ko", "en" and "ko"; the others leave it out.
   */
  language?: string;
  /** How the portrait is drawn; without one the client draws a pattern of its own. */
  look?: Look;
}

/** By login. The accounts of the first three are there already. */
export const PEOPLE = {
  anna: {
    username: "Анна",
    bio: "Чай, книги и длинные голосовые",
    aura_color: "#f2784b",
    aura_text: "На даче до воскресенья",
    look: {
      skin: "#f3cdb4",
      hair: "#7a3f22",
      top: "#2f8f83",
      wall: ["#ffd9a8", "#f2a27c"],
      style: "long",
    },
  },
  boris: {
    username: "Борис",
    bio: "На связи после обеда",
    aura_color: "#35d07f",
    aura_text: "Чиню велосипеды",
    look: {
      skin: "#e8b894",
      hair: "#2c2523",
      top: "#3b5b92",
      wall: ["#bfe3d0", "#6fb59b"],
      style: "short",
      extra: "beard",
    },
  },
  mina: {
    username: "Мина",
    bio: "서울 → Москва",
    aura_color: "#7a6ff0",
    aura_text: "한국어 · русский",
    language: "ko",
    look: {
      skin: "#f6d7bd",
      hair: "#1f1b24",
      top: "#e0708f",
      wall: ["#d9d2ff", "#9d8df1"],
      style: "bob",
    },
  },
  mama: {
    username: "Мама",
    bio: "",
    aura_color: "#e9a6c1",
    aura_text: "",
    look: {
      skin: "#f0c6a8",
      hair: "#b88a5a",
      top: "#a8436a",
      wall: ["#ffe3ec", "#f0b3c6"],
      style: "bun",
      extra: "glasses",
    },
  },
  lena: {
    username: "Лена Орлова",
    bio: "Архитектор. Рисую города, в которых хочется жить",
    aura_color: "#f5c542",
    aura_text: "Считаю окна",
    look: {
      skin: "#f4d0b2",
      hair: "#d9a04e",
      top: "#38405f",
      wall: ["#fff1c4", "#f4c95d"],
      style: "bob",
      extra: "glasses",
    },
  },
  timur: {
    username: "Тимур",
    bio: "Горы, карты, термос",
    aura_color: "#4aa3df",
    aura_text: "",
    look: {
      skin: "#d9a27b",
      hair: "#241a17",
      top: "#d9653b",
      wall: ["#cfe8f7", "#7db8dd"],
      style: "short",
    },
  },
  sonya: {
    username: "Соня",
    bio: "Скрипка и поздние завтраки",
    aura_color: "#d65db1",
    aura_text: "Репетиция",
    look: {
      skin: "#f7d9c4",
      hair: "#a8432f",
      top: "#22313f",
      wall: ["#f9d6ea", "#d98cbd"],
      style: "curls",
    },
  },
  vitya: {
    username: "Дядя Витя",
    bio: "Рыбалка ждать не будет",
    aura_color: "#8a9a5b",
    aura_text: "",
    look: {
      skin: "#e3ad88",
      hair: "#9a9a9a",
      top: "#5d6b3c",
      wall: ["#e1e8c8", "#a6b878"],
      style: "bald",
      extra: "beard",
    },
  },
  emma: {
    username: "Emma Clarke",
    bio: "Learning Russian, one soup at a time",
    aura_color: "#3cc7c1",
    aura_text: "",
    language: "en",
    look: {
      skin: "#f8dcc8",
      hair: "#e0c070",
      top: "#4e7a5a",
      wall: ["#c9f0ee", "#72c6c1"],
      style: "long",
    },
  },
  jiho: {
    username: "지호",
    bio: "커피와 자전거",
    aura_color: "#ef6f6c",
    aura_text: "",
    language: "ko",
    look: {
      skin: "#f1cda9",
      hair: "#18161c",
      top: "#e6e0d4",
      wall: ["#ffd5d0", "#ef9a94"],
      style: "short",
      extra: "glasses",
    },
  },
  katya: {
    username: "Катя Лисицына",
    bio: "Веду «Городские прогулки»",
    aura_color: "#ff9f43",
    aura_text: "Маршрут готов",
    look: {
      skin: "#efc19e",
      hair: "#5a2e1a",
      top: "#f2b84b",
      wall: ["#ffe0c2", "#ffb06b"],
      style: "curls",
    },
  },
  ilya: { username: "Илья", bio: "Пишу мало, читаю всё", aura_color: "#9aa5b1", aura_text: "" },
  gosha: { username: "Гоша", bio: "Кот Барсик — мой начальник", aura_color: "#c56cf0", aura_text: "" },
  vera: { username: "Вера Павловна", bio: "Библиотека на Садовой", aura_color: "#718093", aura_text: "" },
  artyom: { username: "Артём", bio: "Ищу соседа по даче", aura_color: "#1dd1a1", aura_text: "" },
  stas: { username: "Стас Выгодин", bio: "Продам всё. Перезвоню сам", aura_color: "#e0563f", aura_text: "" },
  rita: { username: "Рита", bio: "Зонт был мой", aura_color: "#5f7fbf", aura_text: "" },
} as const satisfies Record<string, SamplePerson>;

/**
 * Grows with the table: a new person here makes each Record<Login, string> incomplete until it has
 * an id for them. Object.keys and Object.entries still give plain strings, which is why other code
 * casts back to Login.
 */
export type Login = keyof typeof PEOPLE;

/** Further accounts that can be signed in to: with the first three they make a call of six. */
export const FRIENDS = [
  { login: "lena", password: "lena-demo" },
  { login: "timur", password: "timur-demo" },
  { login: "sonya", password: "sonya-demo" },
] as const satisfies ReadonlyArray<{ login: Login; password: string }>;
