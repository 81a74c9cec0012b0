import { lazySheet } from "@/platform/lazy";

export type { ViewerAction, ViewerItem } from "./ImageViewer";

/** The one full-screen viewer for pictures: of messages, albums, avatars, saved images. */
export const ImageViewer = lazySheet(() => import("./ImageViewer"));
