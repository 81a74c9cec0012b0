/*
 * Serves the translation settings of a conversation and translates or transcribes single messages
 * on request. Written text and finished transcripts are translated within the request, and the
 * result is stored on the message under its language. A recording without a transcript is answered
 * as pending, and a timer later stores the words and tells the room. The timers share one set, so
 * that a reset or shutdown can cancel whatever is still waiting.
 */
import { type Found, findMessage, patchMessage, tellChanged } from "../chatting/posting";
import { messagesOf, othersIn, patchMember, type Room, roomOf } from "../chatting/rooms";
import { languageOfPerson, translationChoices } from "../chatting/translating";
import { messageFor } from "../chatting/views";
import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";
import { translateText } from "../translator";

/** Seconds of a recording that can be read. */
const LONGEST_RECORDING = 60;
/**
 * Two or three letters, then optionally a hyphen and more letters: "en" and "pt-BR" pass, "e" and
 * "en-419" don't.
 */
const LANGUAGE = /^[a-z]{2,3}(-[a-z]+)?$/i;

/** Translating single messages and, where people want it, whole conversations. */
export function translations(api: Api, service: Service): void {
  // A group lists each language once, so members with ru, en and ru give ru, en. Other rooms name
  // the language of the first other member, or "ru" if there is nobody.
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
    // Only booleans are taken over, so a setting that is missing or of another type stays as it
    // was. The answer is built from the room returned here, not from the one looked up before.
    const room = patchMember(service, id, userId, {
      ...(typeof translate_out === "boolean" && { translate_out }),
      ...(typeof translate_in === "boolean" && { translate_in }),
    });
    return c.json(settingsFor(room, userId));
  });

  const timers = new Set<ReturnType<typeof setTimeout>>();
  // Transcripts still waiting are dropped and not finished early, so nothing is written to the
  // store after a reset.
  const forgetTimers = () => {
    for (const timer of timers) clearTimeout(timer);
    timers.clear();
  };
  service.on("reset", forgetTimers);
  service.on("closing", forgetTimers);

  // Without a target language this gives a falsy value, and spreading that adds no field.
  const inLanguage = (words: string, to: string | undefined) =>
    to && { transcript_translations: { [to]: translateText(words, to) } };

  /**
   * Reads a recording, which takes a while: the words come with a later sync. Only the answer calls it pending, and no
   * record: a restart in between would leave it waiting for ever.
   */
  const transcribe = ({ room, message }: Found, userId: string, to?: string) => {
    const { id, spoken, voice_duration } = message;
    // Exactly 60 seconds still pass, and a recording without a known length counts as 0.
    if ((voice_duration ?? 0) > LONGEST_RECORDING) refuse(400, "Сообщение слишком длинное для расшифровки");
    // nobody listens here: only what the sample data brings along can be read
    if (!spoken) refuse(400, "Расшифровка пока не настроена");
    const timer = setTimeout(() => {
      timers.delete(timer);
      // The message may have been edited or deleted during the wait, so it is fetched anew and the
      // patch is applied to its current state, not to the copy from the request.
      const now = messagesOf(service, room).get(id);
      if (!now || now.deleted) return;
      const words = { voice_transcript: spoken, transcript_status: "done" as const };
      patchMessage(service, { room, message: now }, { ...words, ...inLanguage(spoken, to) });
      tellChanged(service, room);
    }, service.settings.processingMs);
    // A waiting transcript alone doesn't keep the Node process running.
    timer.unref();
    timers.add(timer);
    return { ...messageFor(service, room, message, userId), transcript_status: "pending" };
  };

  api.post("/messages/:id/translate/", async (c) => {
    const { userId } = callerOf(c);
    const to = textOf(await bodyOf(c), "to");
    if (!LANGUAGE.test(to)) refuse(400, "Неизвестный язык");
    const found = findMessage(service, userId, c.req.param("id"));
    const { content, voice_transcript } = found.message;
    if (content) {
      // Earlier translations are copied along, so asking for another language adds to them, and
      // asking for the same one again replaces it. Text takes precedence over a recording in the
      // same message.
      const translated = { ...found.message.translations, [to]: translateText(content, to) };
      const { room, message } = patchMessage(service, found, { translations: translated });
      return c.json(messageFor(service, room, message, userId));
    }
    if (!voice_transcript) {
      const { voice_url, video_url } = found.message;
      if (!voice_url && !video_url) refuse(400, "Здесь нечего переводить");
      // The language is passed on, so the transcript and its translation arrive together.
      return c.json(transcribe(found, userId, to));
    }
    const { room, message } = patchMessage(service, found, {
      transcript_translations: {
        ...found.message.transcript_translations,
        [to]: translateText(voice_transcript, to),
      },
    });
    return c.json(messageFor(service, room, message, userId));
  });

  api.post("/messages/:id/transcribe/", (c) => {
    const { userId } = callerOf(c);
    const found = findMessage(service, userId, c.req.param("id"));
    const { room, message } = found;
    // A transcript that is already there is returned at once, without starting another timer.
    return c.json(
      message.voice_transcript ? messageFor(service, room, message, userId) : transcribe(found, userId),
    );
  });
}
