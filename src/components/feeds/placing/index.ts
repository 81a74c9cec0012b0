/** Which posts of a feed are drawn, and where its view stands: where one stopped reading, at the end, at a linked post. */
export { Place, type View } from "./Place";
export { ShownPosts } from "./ShownPosts";
