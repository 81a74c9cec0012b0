/*
 * Draws the card for a link to a person's or bot's profile. The name in the link asks for the
 * profile, and an unknown name leaves only the linkified address. The card opens the profile page;
 * its action finds the direct chat and goes there, unless the profile is the user's own.
 */
import { LinkifiedText } from "@/components/content/text";
import { Avatar, useBusy } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { navigate } from "@/platform/links";
import { parseAppLink, parseProfileLink } from "@/platform/markup";
import { toast } from "@/platform/toast";
import { api, useAsked } from "@/server/api";
import { findDirectChat } from "@/stores/chats";
import { useOwnProfile } from "@/stores/profile";
import { CardAction, CardBox, CardLabel, type CardProps, PICTURE_BOX } from "./CardBox";
import { useStaying } from "./staying";

export function ProfileLinkCard({ url, own }: CardProps) {
  const t = useT();
  const name = parseProfileLink(url);
  const [loaded] = useAsked(name, () => api.getProfileByUsername(name!));
  const [isBusy, run] = useBusy();
  const watchStaying = useStaying();
  const ownId = useOwnProfile()?.id;
  if (name === null) return null;
  if (loaded.state === "missing") return <LinkifiedText text={url} />;
  const person = loaded.state === "ready" ? loaded.value : null;

  const write = () =>
    run(async () => {
      // Started before the request, so that a late answer can't pull the user out of another chat
      // or screen.
      const stays = watchStaying();
      try {
        // `person` is set here, since the button that calls `write` is drawn only for a loaded
        // profile.
        const chatId = await findDirectChat(person!.id);
        if (stays()) navigate("/chat", { state: { chatId, title: person!.username } });
      } catch {
        toast.error(t("Не удалось открыть чат"));
      }
    });
  // "Бот" wins over any bio. Otherwise the first line of the trimmed bio is taken, so "Скрипка\nи
  // чай" gives "Скрипка"; an empty one falls through to the general text.
  const about = person?.is_bot ? t("Бот") : person?.bio?.trim().split("\n")[0] || t("Профиль в OVK");
  return (
    <CardBox
      own={own}
      onOpen={() => navigate(parseAppLink(url) ?? `/u/${encodeURIComponent(name)}`)}
      picture={<Avatar id={person?.id} avatarUrl={person?.avatar_url} className={PICTURE_BOX} />}
      title={person?.username ?? name}
      subtitle={person ? about : t("Загрузка…")}
    >
      {person &&
        (person.id === ownId ? (
          <CardLabel>{t("Это вы")}</CardLabel>
        ) : (
          <CardAction onTap={write}>{t(isBusy ? "Открываю…" : "Написать")}</CardAction>
        ))}
    </CardBox>
  );
}
