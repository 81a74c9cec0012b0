/*
 * Turns a talk into a room with messages, answers, reactions and read marks. readLines gives each
 * line its author, words, marks and age; tell opens the room an hour before the oldest and writes
 * the lines in order, because answers are looked up among those already written. Marks are read by
 * three helpers: attachmentsOf for what is sent along, stylesOf for the words, answersIn for other
 * lines and people. What each person has read, pinned or muted is set at the end.
 */
import { randomUUID } from "node:crypto";
import type { TextEntity } from "@/server/api/records";
import { compose } from "../chatting/composing";
import { createRoom } from "../chatting/opening";
import { post } from "../chatting/posting";
import { type KeptMessage, type Member, messagesOf, patchMember, type Room, rooms } from "../chatting/rooms";
import type { Service } from "../context";
import { noteStickerSent } from "../stickers";
import { dotsIn, figureId } from "./packs";
import type { Login } from "./people";
import type { Attachment, Shelf, ThingName } from "./shelf";
import type { Talk } from "./talks";
import { ago, HOUR_MS, MINUTE_MS } from "./times";

/**
 * The text is matched as briefly as possible, so brackets at the end fall to the marks, along with
 * the space before them, while brackets in mid-sentence stay in the text.
 */
const LINE = /^(\w+): (.*?)((?:\s*\[[^\]]+\])*)$/;

/** Writes as a client would, only earlier. */
export function write(
  service: Service,
  room: Room,
  author: string,
  msAgo: number,
  body: Attachment,
): KeptMessage {
  const message = post(service, room, author, compose(service, room, author, body), { at: ago(msAgo) });
  if (message.sticker) noteStickerSent(service, author, message.sticker.id);
  return message;
}

interface Line {
  login: Login;
  text: string;
  marks: string[];
  msAgo: number;
}

/** Times run backwards from the last line, so that nothing is ever written in the future. */
export function readLines({ lines, minutesAgo }: Talk): Line[] {
  const read: Line[] = [];
  let msAgo = minutesAgo * MINUTE_MS;
  for (const line of lines.trim().split("\n").reverse()) {
    const [, span, unit] = /^--- (\d+)(h|m)$/.exec(line) ?? [];
    if (span) {
      msAgo += Number(span) * (unit === "h" ? HOUR_MS : MINUTE_MS);
      continue;
    }
    const [, login = "", text = "", marks = ""] = LINE.exec(line) ?? [];
    read.unshift({ login: login as Login, text, marks: marks.match(/[^[\]]+(?=\])/g) ?? [], msAgo });
    // The line before is older by half a minute and 1.5 seconds for each character of this one: 40
    // characters make 90 seconds.
    msAgo += MINUTE_MS / 2 + text.length * 1500;
  }
  return read;
}

/** What a line sends along: one message each, the text with the first. */
async function attachmentsOf(service: Service, shelf: Shelf, line: Line): Promise<Attachment[]> {
  const { login, marks } = line;
  for (const mark of marks) {
    const [what, ...rest] = mark.split(" ");
    // The first mark that sends something ends the search, so a line can't have both a voice and a
    // sticker.
    if (what === "voice") return [await shelf.voice(login)];
    if (what === "sticker") return [{ sticker_id: figureId(service, rest[0]) }];
    if (what === "dots") return [{ entities: dotsIn(service, line.text) }];
    if (what === "note") return [await shelf.note(login, rest[0] === "down")];
    if (what !== "send") continue;
    const things = await Promise.all(rest.map((name) => shelf.thing(login, name as ThingName)));
    const album_id = things.length > 1 ? randomUUID() : undefined;
    return things.map((thing) => ({ ...thing, album_id }));
  }
  return [{}];
}

/** What a line's marks say of its words. */
const stylesOf = ({ text, marks }: Line): TextEntity[] =>
  marks.flatMap((mark) => {
    // The words have to stand in the text exactly as in the mark; if they occur twice, the first
    // place gets the style.
    const [, type, words] = /^(spoiler|bold|italic|scramble) (.+)$/.exec(mark) ?? [];
    return type && words ? [{ type, offset: text.indexOf(words), length: words.length }] : [];
  });

/** What a line's marks say of other lines and people. */
function answersIn(
  { marks }: Line,
  ids: Record<Login, string>,
  earlier: readonly KeptMessage[][],
): Pick<KeptMessage, "reactions"> & { reply_to_id?: string } {
  const answers: ReturnType<typeof answersIn> = {};
  for (const mark of marks) {
    const [what = "", ...rest] = mark.split(" ");
    // Has to be asked first, since the arrow isn't ASCII either and would pass for a reaction.
    // "↩1" is the line just before, and an album is answered at its first message.
    if (what.startsWith("↩")) answers.reply_to_id = earlier.at(-Number(what.slice(1)))?.[0]?.id;
    else if (/\P{ASCII}/u.test(what)) {
      answers.reactions = [{ key: what, emoji: what, users: rest.map((name) => ids[name as Login]) }];
    }
  }
  return answers;
}

/** Opens a chat and writes in it what its people have said. */
export async function tell(
  service: Service,
  ids: Record<Login, string>,
  shelf: Shelf,
  talk: Talk,
): Promise<void> {
  const lines = readLines(talk);
  const first = ago((lines[0]?.msAgo ?? 0) + HOUR_MS);
  const room = createRoom(service, {
    kind: talk.name ? "group" : "direct",
    name: talk.name,
    creator: ids[talk.people[0]],
    members: Object.fromEntries(talk.people.map((login) => [ids[login], {}])),
    created_at: first,
    ...(talk.name && { pet_limit: 3 }),
  });
  /** The messages of each line. */
  const written: KeptMessage[][] = [];
  for (const [i, line] of lines.entries()) {
    const { login, text, marks, msAgo } = line;
    const { reply_to_id, reactions } = answersIn(line, ids, written);
    const readers = talk.people.filter(
      (reader) => reader !== login && i < lines.length - (talk.unread?.[reader] ?? 0),
    );
    const read_by = readers.map((reader) => ({ id: ids[reader], read_at: ago(msAgo - MINUTE_MS / 2) }));
    const attachments = await attachmentsOf(service, shelf, line);
    const isSpoken = marks.some((mark) => /^(voice|note)/.test(mark));
    const words = isSpoken ? { spoken: text } : {};
    written.push(
      attachments.map((attachment, at) => {
        const content = isSpoken ? "" : text;
        // The attachment comes last, so the entities of "dots" replace the styles of the line.
        const first = { content, entities: stylesOf(line), reply_to_id, ...attachment };
        const body = at === 0 ? first : attachment;
        // Each further message of an album is a millisecond younger, which keeps their times in
        // order.
        const message = write(service, room, ids[login], msAgo - at, body);
        return messagesOf(service, room).put({
          ...message,
          ...words,
          read_by,
          ...(at === 0 && { reactions }),
        });
      }),
    );
  }
  for (const login of talk.people) {
    // With 4 unread this is the fifth line from the end, and of an album its last message.
    const lastRead = written.at(-1 - (talk.unread?.[login] ?? 0))?.at(-1);
    const member: Partial<Member> = { read_at: lastRead?.created_at };
    if (talk.pinnedBy?.includes(login)) member.pinned_at = first;
    if (talk.mutedBy?.includes(login)) Object.assign(member, { muted: true, muted_until: null });
    patchMember(service, room.id, ids[login], member);
  }
  if (talk.pinnedLine) rooms(service).patch(room.id, { pinned: written.at(-talk.pinnedLine)?.[0]?.id });
}
