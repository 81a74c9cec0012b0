/** What readers write under a post. The sheet keeps nothing: the comments live on the server. */
import { lazySheet } from "@/platform/lazy";
import type { PostCommentsProps } from "./PostComments";

export type { PostCommentsProps };

export const PostComments = lazySheet<PostCommentsProps>(() => import("./PostComments"));
