import { findMessage, patchMessage } from "../chatting/posting";
import { othersIn, patchMember, type Room, roomOf } from "../chatting/rooms";
import { languageOfPerson, translationChoices } from "../chatting/translating";
import { messageFor } from "../chatting/views";
import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";
import { translateText } from "../translator";

const LANGUAGE = /^[a-z]{2,3}(-[a-z]+)?$/i;

/** Translating single messages and, where people want it, whole conversations. */
export function translations(api: Api, service: Service): void {
  const settingsFor = (room: Room, userId: string) => {
    const peers = othersIn(room, userId).map((id) => languageOfPerson(service, id));
    return {
      available: true,
      is_group: room.kind === "group",
      my_language: languageOfPerson(service, userId),
      ...(room.kind === "group"
        ? { peer_languages: [...new Set(peers)] }
        : { peer_language: peers[0] ?? "ru" }),
      ...translationChoices(service, room, userId),
    };
  };

  api.get("/chats/:id/translate/", (c) => {
    const { userId } = callerOf(c);
    return c.json(settingsFor(roomOf(service, userId, c.req.param("id")), userId));
  });

  api.patch("/chats/:id/translate/", async (c) => {
    const { userId } = callerOf(c);
    const { translate_out, translate_in } = await bodyOf(c);
    const { id } = roomOf(service, userId, c.req.param("id"));
    const room = patchMember(service, id, userId, {
      ...(typeof translate_out === "boolean" && { translate_out }),
      ...(typeof translate_in === "boolean" && { translate_in }),
    });
    return c.json(settingsFor(room, userId));
  });

  api.post("/messages/:id/translate/", async (c) => {
    const { userId } = callerOf(c);
    const to = textOf(await bodyOf(c), "to");
    if (!LANGUAGE.test(to)) refuse(400, "Неизвестный язык");
    const found = findMessage(service, userId, c.req.param("id"));
    const { content, voice_transcript } = found.message;
    if (content) {
      const translated = { ...found.message.translations, [to]: translateText(content, to) };
      const { room, message } = patchMessage(service, found, { translations: translated });
      return c.json(messageFor(service, room, message, userId));
    }
    if (!voice_transcript) refuse(400, "Здесь нечего переводить");
    const { room, message } = patchMessage(service, found, {
      transcript_translations: {
        ...found.message.transcript_translations,
        [to]: translateText(voice_transcript, to),
      },
    });
    return c.json(messageFor(service, room, message, userId));
  });

  api.post("/messages/:id/transcribe/", (c) => {
    const { room, message } = findMessage(service, callerOf(c).userId, c.req.param("id"));
    // nobody listens here: only what the sample data brings along can be read
    if (!message.voice_transcript) refuse(400, "Расшифровка пока не настроена");
    return c.json(messageFor(service, room, message, callerOf(c).userId));
  });
}
