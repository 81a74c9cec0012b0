/*
 * Serves the posts of channels and the Wall: pages with their authors, reactions, polls, comments
 * and views. Nearly all routes first find the post through one lookup that refuses whatever the
 * person cannot reach or is no feed post, and then patch the message. Comments live outside the
 * message, in a collection for each post, and the post keeps a count of them that also steers the
 * search for a comment and the access to attached files. Handlers that need the request body wait
 * for it before they write, and the writes themselves run without a pause.
 */
import { randomUUID } from "node:crypto";
import type { MessageSender, Post } from "@/server/api/records";
import { react } from "../chatting/changing";
import { fileIn, numberIn } from "../chatting/composing";
import { faceOf, profileOf, senderOf } from "../chatting/people";
import { type Found, findMessage, patchMessage, wallBanOf } from "../chatting/posting";
import { isFeed, managesChannel, messagesOf, type Room, rooms } from "../chatting/rooms";
import { sightOf } from "../chatting/sight";
import { pollFor, reactionsFor } from "../chatting/views";
import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";
import { accountsOf } from "../profiles";
import type { Collection } from "../store";
import { type PageQuery, readPage } from "./history";

export interface Comment {
  id: string;
  /**
   * Id of the comment this one answers, on the same post; null when it answers the post itself.
   */
  parent: string | null;
  author: string;
  content: string;
  /**
   * A deleted comment remains as an emptied record, because answers refer to it by id.
   */
  deleted: boolean;
  created_at: string;
  /** By this a repeated request for the same comment is recognised. */
  client_id?: string;
  file_url?: string;
  file_kind?: "image" | "audio";
  file_name?: string;
  file_size?: number;
  file_width?: number | null;
  file_height?: number | null;
}

/**
 * The post's id is part of the collection's name and not of the comment, so going from a comment
 * back to its post takes a search.
 */
export const commentsOf = (service: Service, postId: string): Collection<Comment> =>
  service.store.collection<Comment>(`comments/${postId}`);

/** A page of a channel or of the Wall. */
export function feedPage(service: Service, room: Room, userId: string, query: PageQuery) {
  const { messages, deleted, has_more, now } = readPage(service, room, userId, query);
  return { posts: messages, deleted, has_more, now, authors: authorsOf(service, messages, query.since) };
}

/** Whoever wrote on the page; later only those who changed their name or picture. */
function authorsOf(service: Service, page: readonly Post[], since?: string): MessageSender[] {
  // Without `since` each sender on the page is listed once, and posts with no sender are skipped.
  // With it, the page does not matter: accounts are picked by comparing times as strings, which
  // needs both in one sortable format. An account that never changed counts as "" and is not
  // picked.
  const ids = since
    ? accountsOf(service)
        .filter(({ changed_at }) => (changed_at ?? "") > since)
        .map(({ id }) => id)
    : [...new Set(page.flatMap(({ sender_id }) => sender_id ?? []))];
  // Ids that yield no username, and so nothing to show, are dropped.
  return ids.map((id) => faceOf(service, id)).filter(({ username }) => username);
}

/** Which of these posts are no longer there for this person. */
export function gonePosts(service: Service, room: Room, userId: string, ids: unknown): string[] {
  const sees = sightOf(service, room, userId);
  // Anything but an array counts as an empty list. A post that is missing and one that is hidden
  // from this person are reported alike.
  return (Array.isArray(ids) ? (ids as unknown[]) : []).map(String).filter((id) => {
    const post = messagesOf(service, room).get(id);
    return !post || !sees(post);
  });
}

/** What readers do with a single post of a channel or the Wall. */
export function posts(api: Api, service: Service): void {
  const postOf = (userId: string, id: string): Found => {
    // The lookup can also find messages outside feeds; these get the same 404, so the routes below
    // cannot be used on them.
    const found = findMessage(service, userId, id);
    return isFeed(found.room) ? found : refuse(404, "Такого поста нет");
  };
  // Everybody is a reader of the Wall, while a channel asks for membership. Voting and commenting
  // need this; reacting and viewing do not check it.
  const isReader = ({ room }: Found, userId: string): boolean =>
    room.kind === "wall" || Object.hasOwn(room.members, userId);

  const reactWith = async (userId: string, id: string, value: string, put: boolean) => {
    const found = postOf(userId, id);
    // taking back without a name takes back everything
    const keys = value
      ? [value]
      : (found.message.reactions ?? []).filter(({ users }) => users.includes(userId)).map(({ key }) => key);
    // The post is looked up anew for each key, since the previous round may have changed its
    // reactions and `found` still holds the old ones. The answer below reads it once more for the
    // same reason.
    for (const key of keys) react(service, postOf(userId, id), userId, key, put);
    return { reactions: reactionsFor(postOf(userId, id).message.reactions, userId) };
  };
  api.post("/posts/:id/react/", async (c) =>
    c.json(await reactWith(callerOf(c).userId, c.req.param("id"), textOf(await bodyOf(c), "value"), true)),
  );
  api.delete("/posts/:id/react/", async (c) =>
    c.json(await reactWith(callerOf(c).userId, c.req.param("id"), textOf(await bodyOf(c), "value"), false)),
  );

  const vote = (userId: string, id: string, option: string | null) => {
    const found = postOf(userId, id);
    const { poll, sender_id } = found.message;
    if (!poll) refuse(404, "У этого поста нет опроса");
    if (!isReader(found, userId)) refuse(403, "Подпишитесь, чтобы голосовать");
    // Takes the person's own vote out of a copy, leaving the stored poll untouched. With votes {a:
    // "1", b: "2"}, a withdrawal by a stores {b: "2"}. A new vote is refused while an old one
    // exists, so changing one's mind means withdrawing first.
    const { [userId]: before, ...votes } = poll.votes;
    if (option !== null) {
      if (!poll.options.some((known) => known.id === option)) refuse(400, "Такого варианта нет");
      if (before !== undefined) refuse(400, "Вы уже проголосовали");
      votes[userId] = option;
    }
    const changed = { ...poll, votes };
    patchMessage(service, found, { poll: changed });
    return { poll: pollFor(changed, sender_id, userId) };
  };
  api.post("/posts/:id/poll/", async (c) => {
    const { userId } = callerOf(c);
    // A missing option becomes the text "undefined", which matches no ordinary option id and is
    // refused with 400, so it cannot be taken for the null that withdraws a vote.
    return c.json(vote(userId, c.req.param("id"), String((await bodyOf(c)).option)));
  });
  api.delete("/posts/:id/poll/", (c) => c.json(vote(callerOf(c).userId, c.req.param("id"), null)));

  api.get("/posts/:id/poll/voters/", (c) => {
    const { userId } = callerOf(c);
    const { poll, sender_id } = postOf(userId, c.req.param("id")).message;
    if (!poll) refuse(404, "У этого поста нет опроса");
    // Voters are named just when the poll is not anonymous and this person already gets to see its
    // results.
    if (poll.anonymous || !pollFor(poll, sender_id, userId).results)
      refuse(403, "Голоса этого опроса не видны");
    // Votes map a person to an option id, so voters are collected by comparing values. Without an
    // option in the query nothing matches and the count is 0.
    const voters = Object.keys(poll.votes)
      .filter((id) => poll.votes[id] === c.req.query("option"))
      .map((id) => senderOf(service, id));
    return c.json({ count: voters.length, voters });
  });

  api.get("/posts/:id/comments/", (c) => {
    const found = postOf(callerOf(c).userId, c.req.param("id"));
    const comments = commentsOf(service, found.message.id).all();
    return c.json({ comments: comments.map(viewOf) });
  });
  // client_id is kept out of every answer. A deleted comment still shows its id and parent, so
  // answers can hang on it, but its author is undefined and vanishes from the JSON.
  const viewOf = ({ author, client_id: _, ...comment }: Comment) => {
    if (comment.deleted) return { ...comment, content: "", author: undefined };
    return { ...comment, author: faceOf(service, author) };
  };
  const attachmentOf = (userId: string, body: Record<string, unknown>): Partial<Comment> => {
    // No file gives an empty object, so the other file fields of the request are ignored and
    // nothing is added to the comment.
    const file_url = fileIn(service, userId, body, "file_url");
    if (!file_url) return {};
    const [file_size, file_width, file_height] = ["file_size", "file_width", "file_height"].map((field) =>
      numberIn(body, field),
    );
    return {
      file_url,
      file_kind: body.file_kind === "audio" ? "audio" : "image",
      file_name: textOf(body, "file_name"),
      file_size: file_size ?? 0,
      file_width,
      file_height,
    };
  };
  // Counts afresh instead of adding or subtracting one. When the last comment is deleted the count
  // becomes 0, not undefined, and findCommented relies on that to still look through the post.
  const recount = (found: Found) =>
    patchMessage(service, found, {
      comments_count: commentsOf(service, found.message.id).filter(({ deleted }) => !deleted).length,
    });

  api.post("/posts/:id/comments/", async (c) => {
    const { userId } = callerOf(c);
    const found = postOf(userId, c.req.param("id"));
    const { room } = found;
    if (!isReader(found, userId)) refuse(403, "Подпишитесь, чтобы комментировать");
    if (room.kind === "wall" && wallBanOf(service, userId)) refuse(403, "Вам запретили писать на Стену");
    // Compared with false itself, so a room without channel settings, such as the Wall, allows
    // comments.
    if (room.channel?.comments_enabled === false) refuse(403, "Комментарии к постам выключены");
    const body = await bodyOf(c);
    const content = textOf(body, "content").trim();
    const parent = textOf(body, "parent");
    const client_id = textOf(body, "client_id") || undefined;
    // A repeat gets the first comment back and stores nothing. The test for undefined matters:
    // without it, two comments sent without a client_id would count as the same. Nothing waits
    // between this search and the put, so two equal requests cannot both miss.
    const sent = commentsOf(service, found.message.id).find(
      (comment) => client_id !== undefined && comment.client_id === client_id && comment.author === userId,
    );
    if (sent) return c.json(viewOf(sent), 201);
    const file = attachmentOf(userId, body);
    if (!content && !file.file_url) refuse(400, "Пустой комментарий не отправить");
    // A parent that is not found on this post is turned into null instead of being refused. A
    // deleted parent is still found, so it can be answered.
    const comment = commentsOf(service, found.message.id).put({
      id: randomUUID(),
      parent: commentsOf(service, found.message.id).get(parent) ? parent : null,
      author: userId,
      content,
      deleted: false,
      created_at: service.now(),
      client_id,
      ...file,
    });
    recount(found);
    return c.json(viewOf(comment), 201);
  });

  api.delete("/posts/comments/:id/", (c) => {
    const { userId } = callerOf(c);
    const id = c.req.param("id");
    const found = findCommented(userId, id);
    // findCommented has just found the comment in this very collection, so it cannot be missing
    // here.
    const comment = commentsOf(service, found.message.id).get(id)!;
    // On the Wall the admins moderate, in a channel those who manage it.
    const moderates =
      found.room.kind === "wall" ? profileOf(service, userId)?.is_admin : managesChannel(found.room, userId);
    if (comment.author !== userId && !moderates) refuse(403, "Удалить можно только свой комментарий");
    // Just these fields are carried over. The file fields and client_id are left behind, so the
    // attachment is no longer reachable through this comment.
    const { parent, author, created_at } = comment;
    // it keeps its place, so that the answers to it do too
    commentsOf(service, found.message.id).put({ id, parent, author, created_at, content: "", deleted: true });
    recount(found);
    return c.body(null, 204);
  });
  // Walks through the feeds, skipping posts that never had a comment. The hit goes through postOf
  // again, so somebody who cannot see the post is refused instead of reaching its comments.
  const findCommented = (userId: string, commentId: string): Found => {
    for (const room of rooms(service).filter(isFeed)) {
      const message = messagesOf(service, room)
        .filter(({ comments_count }) => comments_count !== undefined)
        .find((post) => commentsOf(service, post.id).get(commentId));
      if (message) return postOf(userId, message.id);
    }
    return refuse(404, "Комментарий не найден");
  };

  // whoever sees the post sees what is attached to its comments
  service.allowMedia((userId, key) =>
    rooms(service)
      .filter(isFeed)
      .some((room) => {
        // Built once for each room and then asked about its posts. A count of 0 or none rules a
        // post out before its comments are searched.
        const sees = sightOf(service, room, userId);
        return messagesOf(service, room)
          .filter((message) => Boolean(message.comments_count) && sees(message))
          .some(
            (message) =>
              commentsOf(service, message.id).find(({ file_url }) => file_url === `s3://${key}`) !==
              undefined,
          );
      }),
  );

  api.post("/posts/:id/view/", (c) => {
    const { userId } = callerOf(c);
    const { room, message } = postOf(userId, c.req.param("id"));
    // One entry per person, so viewing again writes nothing.
    if (!message.viewed_by?.includes(userId)) {
      // not a change that syncs pass on: every reader would fetch every post again
      messagesOf(service, room).put({ ...message, viewed_by: [...(message.viewed_by ?? []), userId] });
    }
    return c.json({});
  });
}
