import { LinkifiedText } from "@/components/content/text";
import { Avatar } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { navigate } from "@/platform/links";
import { parseProfileLink } from "@/platform/markup";
import { toast } from "@/platform/toast";
import { ApiError, api } from "@/server/api";
import { readCache } from "@/server/cache";
import { CardAction, CardBox, CardLabel, type CardProps, PICTURE_BOX } from "./CardBox";
import { useBusy, useLoaded } from "./loading";

/** The direct chat with a person, whether it is there already or not. */
async function findDirectChat(personId: string): Promise<string> {
  try {
    return (await api.createDirectChat(personId)).id;
  } catch (error) {
    if (error instanceof ApiError && error.message === "exists" && error.chatId) return error.chatId;
    throw error;
  }
}

export function ProfileLinkCard({ url, own }: CardProps) {
  const t = useT();
  const name = parseProfileLink(url);
  const [loaded] = useLoaded(name, () => api.getProfileByUsername(name!));
  const [isBusy, run] = useBusy();
  if (name === null) return null;
  if (loaded.state === "failed") return <LinkifiedText text={url} />;
  const person = loaded.state === "ready" ? loaded.value : null;

  const write = () =>
    run(async () => {
      try {
        const chatId = await findDirectChat(person!.id);
        navigate("/chat", { state: { chatId, title: person!.username } });
      } catch {
        toast.error(t("Не удалось открыть чат"));
      }
    });
  const about = person?.is_bot ? t("Бот") : person?.bio?.trim().split("\n")[0] || t("Профиль в OVK");
  return (
    <CardBox
      own={own}
      onOpen={() => navigate(`/u/${encodeURIComponent(name)}`)}
      picture={<Avatar id={person?.id} avatarUrl={person?.avatar_url} className={PICTURE_BOX} />}
      title={person?.username ?? name}
      subtitle={person ? about : t("Загрузка…")}
    >
      {person &&
        (person.id === readCache("user")?.id ? (
          <CardLabel>{t("Это вы")}</CardLabel>
        ) : (
          <CardAction onTap={write}>{t(isBusy ? "Открываю…" : "Написать")}</CardAction>
        ))}
    </CardBox>
  );
}
