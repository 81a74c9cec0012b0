/*
 * Offers the ways to pass a post on: to chats with a comment, to the Wall as a repost, or outside
 * as a link. Chats get the whole album, whereas the link is made from the one post. The last two
 * ways appear only when the channel's record and the reader's role allow them.
 */
import { useState } from "react";
import { ChatPickerSheet, type PickedTarget } from "@/components/sharing/chat-picker";
import { translate, useT } from "@/platform/i18n";
import { sharePostLink, tellShared } from "@/platform/links";
import { useStore } from "@/platform/store";
import { api } from "@/server/api";
import type { ChannelRecord } from "@/server/api/records";
import type { Row } from "@/stores/conversation";
import { forwardToChats, type SendOnce, sendingOnce } from "@/stores/forwarding";
import { albumOf } from "../actions";
import type { FeedState } from "../state";

const shareOutside = async (channel: ChannelRecord, { id, content }: Row): Promise<void> =>
  tellShared(await sharePostLink(channel, id, content ?? ""));

/** An album goes whole, in its order. */
function forward(
  state: FeedState,
  post: Row,
  targets: PickedTarget[],
  comment: string,
  sendOnce: SendOnce,
): Promise<boolean> {
  // Keys that the list no longer holds drop out. Of an album of three with one row gone, two ids
  // remain and go through `forwardMany`; with one or none left, the post itself is forwarded by
  // its own id.
  const byKey = state.feed.posts.list.get()?.byKey;
  const ids = albumOf(state, post._key).flatMap((key) => byKey?.get(key)?.id ?? []);
  return forwardToChats(
    targets,
    comment,
    (...to) => (ids.length > 1 ? api.forwardMany(ids, ...to) : api.forwardMessage(post.id, ...to)),
    ({ kind, title }) =>
      kind === "saved" ? translate("Добавлено в избранное") : translate("Отправлено: {title}", { title }),
    sendOnce,
  );
}

export function Share({ state, post, onClose }: { state: FeedState; post: Row; onClose: () => void }) {
  const t = useT();
  const { channel, isWall } = state.feed;
  const record = useStore(channel);
  // Made once and kept while the sheet is mounted, so that repeated sends from it share the same
  // `sendOnce`.
  const [sendOnce] = useState(sendingOnce);
  const isManager = !isWall && (record?.my_role === "owner" || record?.my_role === "admin");
  // a channel without a handle has no page that its link could lead to
  const hasLink = record !== null && (isWall || Boolean(record.username));
  // Choosing the Wall lays the repost over this sheet: `open` replaces only an overlay of the same
  // kind.
  return (
    <ChatPickerSheet
      open
      title={t("Поделиться постом")}
      text=""
      onClose={onClose}
      onSend={(targets, comment) => forward(state, post, targets, comment, sendOnce)}
      onShareToWall={isManager ? () => state.open({ kind: "repost", key: post._key }) : undefined}
      onShareOutside={hasLink ? () => void shareOutside(record, post) : undefined}
    />
  );
}
