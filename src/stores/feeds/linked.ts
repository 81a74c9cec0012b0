import { createStore, type Readable } from "@/platform/store";

/** The post that a link leads to, left here when its channel is opened and taken by the feed. Of this window only. */
const KEY = "velk:openPost";

const links = createStore(0);
/** Rises with each link to a post on the Wall. */
export const wallLinks: Readable<number> = links;

/** For a channel that is about to open. */
export function linkPost(postId: string): void {
  try {
    sessionStorage.setItem(KEY, postId);
  } catch {
    // the feed opens where it was read last
  }
}

/** Also tells the Wall, which may be open already. It must not take a channel's post for its own. */
export function linkWallPost(postId: string): void {
  linkPost(postId);
  links.set((count) => count + 1);
}

/** The linked post for the feed that opens; given once. */
export function takeLinkedPost(): string | null {
  try {
    const postId = sessionStorage.getItem(KEY);
    sessionStorage.removeItem(KEY);
    return postId;
  } catch {
    return null;
  }
}
