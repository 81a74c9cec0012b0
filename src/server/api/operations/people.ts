/*
 * Describes requests as chains: verb and path first, then query or body, the reply's type and
 * usually a text for failure. `getFriends` and `addFriend` name no text of their own. No state is
 * kept between calls, so lists have to be asked for again after a change.
 */
import { DELETE, filled, GET, operations, POST } from "../operation";
import type { ProfileRecord, SavedImage, SavedImagesReply } from "../records";

interface ReportFields {
  target_type: string;
  target_id: string;
  reason: string;
  comment?: string;
}

/** What people keep, show and refuse each other: saved images, viewers, friendships, reports. */
export const people = operations({
  report: (fields: ReportFields) => POST`/reports/`.json(fields).errorOr("Не удалось отправить жалобу"),

  listSavedImages: (profileId?: string | null, limit?: number) =>
    GET`/saved-images/`
      .ask(filled({ profile: profileId, limit }))
      .gives<SavedImagesReply>()
      .or("Не удалось загрузить сохранёнки"),
  addSavedImage: (messageId: string) =>
    POST`/saved-images/`
      .json({ message_id: messageId })
      .reads(async (response): Promise<Partial<SavedImage> & { already: boolean }> => {
        // A body that isn't JSON becomes an empty object, so the caller still learns `already`.
        const image = await response.json().catch(() => ({}));
        // `already` comes after the spread and so wins over a body field of that name: status 200
        // gives true, 201 gives false.
        return { ...image, already: response.status === 200 };
      })
      .errorOr("Не удалось сохранить"),
  deleteSavedImage: (id: string) => DELETE`/saved-images/${id}/`.accepts(404).or("Не удалось удалить"),

  listSavedViewers: () =>
    GET`/saved-viewers/`.lists<ProfileRecord>("viewers").or("Не удалось загрузить список"),
  addSavedViewer: (profileId: string) =>
    POST`/saved-viewers/`.json({ profile_id: profileId }).errorOr("Не удалось добавить"),
  removeSavedViewer: (profileId: string) =>
    DELETE`/saved-viewers/`.json({ profile_id: profileId }).or("Не удалось убрать"),

  getFriends: () => GET`/friendships/`.gives<unknown[]>(),
  addFriend: (userId: string) => POST`/friendships/`.json({ to_user: userId }).gives(),
});
