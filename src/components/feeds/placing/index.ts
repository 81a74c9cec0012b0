/** Which posts of a feed are drawn, and where its view stands: where one stopped reading, at the end, at a linked post. */
export { FeedPosition, type View } from "./FeedPosition";
export { ShownPosts } from "./ShownPosts";
