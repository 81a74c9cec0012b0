/*
 * Describes the requests for channels, for the Wall, and for posts with their polls and comments.
 * The entries of `table` only describe a request, and `channels` spreads that table and adds one
 * call that may answer without any request. Pages of a channel's posts pass through `page`, which
 * fills gaps in the reply, while pages of the Wall are handed on as they come. For the two Wall
 * mutes a flag picks the HTTP method, and path and body stay the same.
 */
import { DELETE, filled, GET, operations, PATCH, POST, send } from "../operation";
import type {
  ChannelAdmin,
  ChannelDraft,
  ChannelRecord,
  Poll,
  PollVoters,
  Post,
  PostComment,
  PostsPage,
  WallBanEntry,
  WallState,
} from "../records";
import { withReply } from "./messages";

type Fields = Record<string, unknown>;

interface PostsQuery {
  limit?: number;
  before?: string;
  since?: string;
}

/**
 * Shared by the channel and the Wall lists, so that both page with the same parameter names.
 */
const postsQuery = ({ limit, before, since }: PostsQuery) => filled({ limit, before, since });

/**
 * Makes a complete page from a reply that may be null or lack fields. From null come no posts,
 * nothing deleted, `has_more` false and the local clock's time as an ISO string in `now`.
 * `authors` has no default and may stay undefined, so readers must allow for that.
 */
const page = (reply: Partial<PostsPage> | null): PostsPage => ({
  posts: reply?.posts ?? [],
  deleted: reply?.deleted ?? [],
  has_more: Boolean(reply?.has_more),
  now: reply?.now ?? new Date().toISOString(),
  authors: reply?.authors,
});

/**
 * A null, undefined or empty channel id means the Wall. The ids travel in the body, so a long list
 * doesn't lengthen the address.
 */
const checkPosts = (ids: string[], channelId?: string | null) =>
  (channelId ? POST`/channels/${channelId}/posts/check/` : POST`/wall/posts/check/`)
    .json({ ids })
    .lists<string>("gone")
    .or("");

const table = operations({
  getMyChannels: () => GET`/channels/`.lists<ChannelRecord>("channels"),
  discoverChannels: (query: string) =>
    GET`/channels/discover/`.ask({ q: query }).lists<ChannelRecord>("channels"),
  addTelegramChannel: (url: string) =>
    POST`/channels/from-telegram/`
      .json({ url })
      .picks<ChannelRecord>("channel")
      .errorOr("Не удалось подключить канал"),
  createChannel: (fields: ChannelDraft) =>
    POST`/channels/`
      .json(fields)
      .picks<ChannelRecord>("channel")
      .readFirst()
      .errorOr("Не удалось создать канал"),
  getChannel: (id: string) => GET`/channels/${id}/`.gives<ChannelRecord>(),
  // A 404 gets the fixed word `not_found` in place of the general text, which lets a caller tell
  // an unknown handle from other failures.
  getChannelByHandle: (handle: string) =>
    GET`/channels/by-handle/${handle}/`.gives<ChannelRecord>().on(404, "not_found").or(""),
  updateChannel: (id: string, fields: Fields) =>
    PATCH`/channels/${id}/`.json(fields).gives<ChannelRecord>().readFirst().errorOr("Ошибка"),
  // A 404 is accepted, so deleting a channel that is gone already doesn't fail.
  deleteChannel: (id: string) => DELETE`/channels/${id}/`.accepts(404),
  /** A refusal doesn't fail: the caller sees it by the missing `id`. */
  subscribeChannel: (id: string) =>
    POST`/channels/${id}/subscribe/`.gives<Partial<ChannelRecord>>().accepts(),
  muteChannel: (id: string, muted: boolean) =>
    POST`/channels/${id}/mute/`.json({ muted }).gives().readFirst().errorOr("Не удалось сохранить"),
  leaveChannel: (id: string) => POST`/channels/${id}/leave/`,
  getChannelPosts: (id: string, options: PostsQuery = {}) =>
    GET`/channels/${id}/posts/`.ask(postsQuery(options)).makes(page).or(""),
  getChannelAdmins: (id: string) => GET`/channels/${id}/admins/`.lists<ChannelAdmin>("admins"),
  setChannelAdmin: (id: string, userId: string, action: "add" | "remove") =>
    POST`/channels/${id}/admins/`.json({ user_id: userId, action }).gives(),

  // This setting and the next go to the same path, each in a body of its own, so a change of one
  // doesn't carry a stale value of the other.
  setWallEnabled: (enabled: boolean) => PATCH`/wall/`.json({ enabled }).gives<WallState>().or(""),
  setWallTranslate: (translate: boolean) => PATCH`/wall/`.json({ translate }).gives<WallState>().or(""),
  markWallSeen: () => POST`/wall/seen/`.ignored(),
  // The reply doesn't go through `page` as in `getChannelPosts`: fields that the server leaves out
  // stay missing here.
  getWallPosts: (options: PostsQuery = {}) =>
    GET`/wall/posts/`.ask(postsQuery(options)).gives<PostsPage>().or(""),
  // The parentheses are needed: a template binds to the name right before it, so without them
  // `mute ? POST : DELETE` would give back the bare `POST` function when `mute` is true.
  muteWallAuthor: (profileId: string, mute = true) =>
    (mute ? POST : DELETE)`/wall/mute/`
      .json({ profile_id: profileId })
      .mayGive<WallState>()
      .errorOr("Не получилось"),
  muteWallNotify: (profileId: string, mute = true) =>
    (mute ? POST : DELETE)`/wall/notify-mute/`
      .json({ profile_id: profileId })
      .mayGive<WallState>()
      .errorOr("Не получилось"),
  // `withReply` puts the refusal's body on the error, where the caller can read the details of a
  // ban. Unlike `postMessage`, this makes no id of its own when `clientId` is missing.
  repostToWall: (messageId: string, wallSafe: boolean, clientId?: string) =>
    POST`/wall/repost/`
      .json({ message_id: messageId, wall_safe: wallSafe, client_id: clientId })
      .mayGive<Post>()
      .errorOr("Не получилось")
      .tells(withReply),
  wallAdminPost: (postId: string, fields: Fields) =>
    PATCH`/wall/admin/posts/${postId}/`.json(fields).mayGive().errorOr("Не получилось"),
  getWallBans: () => GET`/wall/admin/bans/`.lists<WallBanEntry>("bans").errorOr("Не получилось"),
  /** Without `hours` the ban never ends. */
  banWallUser: (profileId: string, hours: number | null, reason: string) =>
    POST`/wall/admin/bans/`.json({ profile_id: profileId, hours, reason }).mayGive().errorOr("Не получилось"),
  unbanWallUser: (profileId: string) =>
    DELETE`/wall/admin/bans/`.json({ profile_id: profileId }).or("Не получилось"),

  reactToPost: (id: string, value: unknown) => POST`/posts/${id}/react/`.json({ value }).gives(),
  unreactPost: (id: string) => DELETE`/posts/${id}/react/`.gives(),
  votePoll: (id: string, option: string) =>
    POST`/posts/${id}/poll/`.json({ option }).mayGive<{ poll: Poll }>().errorOr("Не удалось проголосовать"),
  unvotePoll: (id: string) =>
    DELETE`/posts/${id}/poll/`.mayGive<{ poll: Poll }>().errorOr("Не удалось отменить голос"),
  pollVoters: (id: string, option: string) =>
    GET`/posts/${id}/poll/voters/`.ask({ option }).mayGive<PollVoters>().errorOr("Не удалось загрузить"),
  getPostComments: (id: string) => GET`/posts/${id}/comments/`.lists<PostComment>("comments"),
  // `extra` is spread last, so a `content` or `parent` in it replaces the argument of that name.
  addPostComment: (id: string, content: string, parent?: string | null, extra?: Fields) =>
    POST`/posts/${id}/comments/`
      .json({ content, parent, ...extra })
      .gives<PostComment>()
      .readFirst()
      .errorOr("Ошибка"),
  // A comment is addressed by its own id alone; the post it belongs to isn't needed.
  deletePostComment: (commentId: string) =>
    DELETE`/posts/comments/${commentId}/`.errorOr("Не удалось удалить комментарий"),
  markPostView: (id: string) => POST`/posts/${id}/view/`.ignored(),
});

/**
 * `checkPosts` isn't a row of the table because an empty list has to answer `[]` at once, without
 * a request. The call inside reaches the builder above and not this property, since a property
 * name makes no variable. The builder only describes the request, which is why `send` is needed
 * here.
 */
export const channels = {
  ...table,
  /** Which of these posts exist no more. */
  checkPosts: async (ids: string[], channelId?: string | null) =>
    ids.length === 0 ? [] : send(checkPosts(ids, channelId)),
};
