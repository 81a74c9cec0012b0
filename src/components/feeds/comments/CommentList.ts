import { keepIdentities } from "@/platform/identity";
import { createStore } from "@/platform/store";
import { api } from "@/server/api";
import type { PostComment } from "@/server/api/records";

/** The comments of one post, as the server last told them. */
export class CommentList {
  /** null until a reply came. */
  readonly comments = createStore<readonly PostComment[] | null>(null);
  /** Requests are numbered: replies to those before `#oldestValid` are out of date and dropped. */
  #asked = 0;
  #oldestValid = 0;

  constructor(readonly postId: string) {}

  load = async (): Promise<void> => {
    this.#asked += 1;
    const turn = this.#asked;
    const comments = await api.getPostComments(this.postId);
    if (turn < this.#oldestValid) return;
    this.#oldestValid = turn;
    this.comments.set((held) => keepIdentities(held ?? [], comments));
  };

  /** After a failure the comments stay as they are: the next refresh comes soon. */
  refresh = (): void => void this.load().catch(() => {});

  /** Adds a comment that the server has accepted. */
  add = (comment: PostComment): void => {
    this.#forgetReplies();
    this.comments.set((held) => held && [...held.filter(({ id }) => id !== comment.id), comment]);
    this.refresh(); // others may have written, too
  };

  async remove(id: string): Promise<void> {
    await api.deletePostComment(id);
    this.#forgetReplies();
    // a deleted comment keeps its place, with the answers below it
    const empty = (comment: PostComment): PostComment => ({
      ...comment,
      author: null,
      content: "",
      deleted: true,
    });
    this.comments.set(
      (held) => held?.map((comment) => (comment.id === id ? empty(comment) : comment)) ?? null,
    );
  }

  /** Drops replies that are still on their way: they don't know of this change. */
  #forgetReplies(): void {
    this.#oldestValid = this.#asked + 1;
  }
}

export const countShown = (comments: readonly PostComment[]): number =>
  comments.filter(({ deleted }) => !deleted).length;
