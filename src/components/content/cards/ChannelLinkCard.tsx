/*
 * Draws the card for a link to a channel or to one of its posts. The handle from the link asks for
 * the channel's record, and a missing channel leaves just the linkified address. The card as a
 * whole opens the channel's page, while the action button subscribes if needed and goes on to the
 * chat.
 */
import { Radio } from "lucide-react";
import { LinkifiedText } from "@/components/content/text";
import { Avatar, useBusy } from "@/components/kit";
import { plural, useT } from "@/platform/i18n";
import { navigate } from "@/platform/links";
import { parseChannelLink } from "@/platform/markup";
import { toast } from "@/platform/toast";
import { api, useAsked } from "@/server/api";
import type { ChannelRecord } from "@/server/api/records";
import { linkPost } from "@/stores/feeds";
import { CardAction, CardBox, type CardProps, CardSign, PICTURE_BOX } from "./CardBox";
import { useStaying } from "./staying";

export function ChannelLinkCard({ url, own }: CardProps) {
  const t = useT();
  const link = parseChannelLink(url);
  // The hooks stand above both early returns, because React needs them in the same order on each
  // render.
  const [loaded, change] = useAsked<ChannelRecord>(link?.handle ?? null, () =>
    api.getChannelByHandle(link!.handle),
  );
  const [isBusy, run] = useBusy();
  const watchStaying = useStaying();
  if (!link) return null;
  if (loaded.state === "missing") return <LinkifiedText text={url} />;
  const { handle, post } = link;
  const channel = loaded.state === "ready" ? loaded.value : null;

  const open = () =>
    run(async () => {
      const { id, name, my_role } = channel!;
      // Taken before the first await, so that `stays` can tell afterwards whether the user has
      // moved on.
      const stays = watchStaying();
      try {
        if (!my_role) {
          await api.subscribeChannel(id);
          change({ my_role: "subscriber" });
        }
        // The subscription stands even if the user has left; only the jump to the chat is dropped.
        if (!stays()) return;
        // Must come before `navigate`, so that the post is already noted when the chat opens.
        if (post) linkPost(post);
        navigate("/chat", { state: { chatId: id, kind: "channel", title: name } });
      } catch {
        toast.error(t("Не удалось открыть канал"));
      }
    });
  const words = channel && [
    ...(post ? [t("Пост")] : []),
    plural(channel.subscribers_count ?? 0, "{n} подписчик", "{n} подписчика", "{n} подписчиков"),
    ...(channel.username ? [`@${channel.username}`] : []),
  ];
  // A post decides the label first, so a tap on "К посту" also subscribes someone who has no role
  // yet.
  const action = post ? "К посту" : channel?.my_role ? "Открыть" : "Подписаться";
  return (
    <CardBox
      own={own}
      onOpen={() =>
        navigate(`/c/${encodeURIComponent(handle)}${post ? `?post=${encodeURIComponent(post)}` : ""}`)
      }
      picture={
        channel?.avatar_url ? (
          <Avatar avatarUrl={channel.avatar_url} className={PICTURE_BOX} />
        ) : (
          <CardSign>
            <Radio size={22} />
          </CardSign>
        )
      }
      title={channel?.name ?? `@${handle}`}
      subtitle={words?.join(" · ") ?? t("Загрузка…")}
    >
      {channel && <CardAction onTap={open}>{t(isBusy ? "Открываю…" : action)}</CardAction>}
    </CardBox>
  );
}
