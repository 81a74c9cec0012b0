import { lazySheet } from "@/platform/lazy";

/** The sheet that asks where something is to go; its code comes with the first opening. */
export const ChatPickerSheet = lazySheet(() => import("./ChatPickerSheet"));
