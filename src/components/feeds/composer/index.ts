/**
 * Where one writes posts. A `PostDesk` holds what is being written for one feed, the composers show it: a channel's
 * below its posts, the Wall's in a sheet. What is written goes out through the feeds' `publisher`.
 */
import { lazySheet } from "@/platform/lazy";
import type { EditPostProps } from "./EditPost";

export { ChannelComposer } from "./ChannelComposer";
export { deskOf, type PostDesk } from "./PostDesk";
export { WallComposer } from "./WallComposer";

export const EditPost = lazySheet<EditPostProps>(() => import("./EditPost"));
