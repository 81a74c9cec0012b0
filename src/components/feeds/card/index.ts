/** One post as readers see it, in a channel or on the Wall. The screen around it says what may be done. */
export * from "./context";
export { groupPosts, type PostGroup } from "./groups";
export { PostCard } from "./PostCard";
export { playPosts } from "./playing";
export type { PostRow } from "./post";
