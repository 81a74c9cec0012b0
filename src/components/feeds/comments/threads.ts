import type { PostComment } from "@/server/api/records";

/** Answers further down stand no further to the right. */
const DEEPEST = 3;
/** Threads of so many answers are closed at first. */
const MANY_REPLIES = 3;

/** One line of the sheet. No tree: a chain of a thousand answers would nest a thousand components. */
export type ThreadRow =
  | {
      kind: "comment";
      comment: PostComment;
      indent: number;
      /** Who is answered, where the indentation no longer tells it. */
      answered: string | null;
    }
  | { kind: "show" | "hide"; rootId: string; count: number };

interface Placed {
  comment: PostComment;
  depth: number;
}

/** A comment and all below it, each before its answers. */
function walk(top: PostComment, replies: ReadonlyMap<string, readonly PostComment[]>): Placed[] {
  const found: Placed[] = [];
  const open: Placed[] = [{ comment: top, depth: 0 }];
  for (let next = open.pop(); next; next = open.pop()) {
    found.push(next);
    const below = replies.get(next.comment.id) ?? [];
    for (const comment of below.toReversed()) open.push({ comment, depth: next.depth + 1 });
  }
  return found;
}

/** The comments as threads; `choices` says which of them the reader opened or closed. */
export function threadRows(
  comments: readonly PostComment[],
  choices: ReadonlyMap<string, boolean>,
): readonly ThreadRow[] {
  const byId = new Map(comments.map((comment) => [comment.id, comment]));
  const tops: PostComment[] = [];
  const replies = new Map<string, PostComment[]>();
  for (const comment of comments) {
    const { parent } = comment;
    if (!parent || !byId.has(parent)) tops.push(comment);
    else if (replies.has(parent)) replies.get(parent)!.push(comment);
    else replies.set(parent, [comment]);
  }
  return tops.flatMap((top): ThreadRow[] => {
    const rows = walk(top, replies).map(({ comment, depth }): ThreadRow => {
      const parent = depth > DEEPEST ? byId.get(comment.parent!) : undefined;
      const answered = parent?.author?.username ?? null;
      return { kind: "comment", comment, indent: Math.min(depth, DEEPEST), answered };
    });
    const [first, ...below] = rows as [ThreadRow, ...ThreadRow[]];
    if (below.length === 0) return [first];
    const count = below.filter((row) => row.kind === "comment" && !row.comment.deleted).length;
    const isOpen = choices.get(top.id) ?? count < MANY_REPLIES;
    if (!isOpen) return [first, { kind: "show", rootId: top.id, count }];
    return count < MANY_REPLIES ? rows : [...rows, { kind: "hide", rootId: top.id, count }];
  });
}

/** The top-level comment of a thread. */
export function rootOf(comments: readonly PostComment[], id: string): string {
  const parents = new Map(comments.map((comment) => [comment.id, comment.parent]));
  let root = id;
  // at most as many steps as comments: two that answer each other would loop for ever
  for (let step = 0; step < comments.length; step++) {
    const parent = parents.get(root);
    if (!parent || !parents.has(parent)) break;
    root = parent;
  }
  return root;
}
