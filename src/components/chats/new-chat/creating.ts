/*
 * Turns the dialog's form into a group, a new channel or a connected one. Each maker checks its
 * input, calls the API, shows a toast and returns what the page needs to open the chat. Null means
 * that nothing was made, and the dialog then keeps the form.
 */
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { ApiError, api } from "@/server/api";
import type { ChannelRecord, ChatKind } from "@/server/api/records";
import type { Form } from "./form";

/**
 * Checked by the dialog's button and again in createGroup, which Enter in the name field reaches
 * without the button.
 */
export const FEWEST_MEMBERS = 2;
/**
 * The error text in createChannel spells out this number: change both together.
 */
export const SHORTEST_CHANNEL_NAME = 2;

/** The chat that was made, as the page opens it. */
export type Created = [chatId: string, title: string, kind?: ChatKind];

/** Shows the server's reason, or else this text. */
function refuse(error: unknown, text: string): null {
  // An ApiError with an empty message falls through to the text as well.
  toast.error((error instanceof ApiError && error.message) || translate(text));
  return null;
}

const opened = ({ id, name }: ChannelRecord): Created => [id, name, "channel"];

export async function createGroup({ groupName, members }: Form): Promise<Created | null> {
  if (members.length < FEWEST_MEMBERS) {
    toast.error(translate("Выберите хотя бы двух участников"));
    return null;
  }
  // A blank name becomes the list of members: "anna" and "boris" give "anna, boris".
  const name = groupName.trim() || members.map(({ username }) => username).join(", ");
  try {
    const chat = await api.createChat(
      members.map(({ id }) => id),
      { name },
    );
    toast.success(translate("Группа создана"));
    // No kind for a group: the third place of the tuple stays empty.
    return [chat.id, chat.name || translate("Группа")];
  } catch {
    toast.error(translate("Не удалось создать группу"));
    return null;
  }
}

export async function createChannel(form: Form): Promise<Created | null> {
  const name = form.channelName.trim();
  if (name.length < SHORTEST_CHANNEL_NAME) {
    toast.error(translate("Название короче 2 символов"));
    return null;
  }
  try {
    // Blank optional fields go out as undefined, not as empty strings.
    const channel = await api.createChannel({
      name,
      username: form.handle.trim() || undefined,
      description: form.description.trim() || undefined,
      sign_posts: form.showsAuthors,
    });
    toast.success(translate("Канал создан"));
    return opened(channel);
  } catch (error) {
    return refuse(error, "Не удалось создать канал");
  }
}

/** Makes a public channel of the outside messenger appear as one of ours. */
export async function connectChannel({ link }: Form): Promise<Created | null> {
  // Enter in an empty field ends here, without a toast.
  if (!link.trim()) return null;
  try {
    // Any state but "active" still counts as success; the toast then says that the posts come
    // later.
    const channel = await api.addTelegramChannel(link.trim());
    toast.success(
      channel.tg_state === "active"
        ? translate("Канал подключён")
        : translate("Подключаем — посты появятся в течение минуты"),
    );
    return opened(channel);
  } catch (error) {
    return refuse(error, "Не удалось подключить канал");
  }
}
