/*
 * Lists the kinds of chat media in display order with their texts, and tells which kinds are laid
 * out as a grid. The list isn't checked for completeness: a new MediaKind compiles without an
 * entry.
 */
import type { MediaKind } from "@/server/api";

export type ChatMediaTab = MediaKind;

/** Source texts: translated when shown. */
export const MEDIA_TABS: ReadonlyArray<{ tab: ChatMediaTab; label: string; emptyText: string }> = [
  { tab: "photo", label: "Фото", emptyText: "Фото пока нет" },
  { tab: "video", label: "Видео", emptyText: "Видео пока нет" },
  { tab: "music", label: "Музыка", emptyText: "Музыки пока нет" },
  { tab: "voice", label: "Голосовые", emptyText: "Голосовых пока нет" },
  { tab: "file", label: "Файлы", emptyText: "Файлов пока нет" },
];

/**
 * A kind without an entry gives an empty string.
 */
export const emptyTextOf = (tab: ChatMediaTab): string =>
  MEDIA_TABS.find((entry) => entry.tab === tab)?.emptyText ?? "";

/** Pictures stand in a grid, everything else in rows. */
export const isGridTab = (tab: ChatMediaTab): boolean => tab === "photo" || tab === "video";
