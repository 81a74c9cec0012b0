/*
 * Turns a written sample post into stored messages, then adds what readers did with it: views,
 * reactions, votes and comments. `publish` first saves the files, then composes and posts one
 * message per attachment, and finally puts the messages again with the additions. That order
 * matters, because votes need the option ids and comments need the message id, both of which come
 * from the posted message. Logins in the sample texts are translated to account ids through the
 * shared `ids` map.
 */
import { randomUUID } from "node:crypto";
import { compose } from "../chatting/composing";
import { post } from "../chatting/posting";
import { type KeptMessage, type KeptReaction, messagesOf, type Room } from "../chatting/rooms";
import type { Service } from "../context";
import { type Comment, commentsOf } from "../resources/posts";
import { drawSun } from "./drawings";
import type { SamplePost } from "./feeds";
import type { Login } from "./people";
import type { Attachment, Shelf, ThingName } from "./shelf";
import { ago, HOUR_MS } from "./times";

/**
 * Reads a line such as "> > anna: Hi" as depth "> > ", login "anna" and content "Hi". The space
 * after each ">" is optional, the one after the colon is not.
 */
const COMMENT = /^((?:> ?)*)(\w+): (.*)$/;

/** Writes people's posts with all that others have added to them since. */
export class Publisher {
  constructor(
    private readonly service: Service,
    private readonly ids: Record<Login, string>,
    private readonly shelf: Shelf,
  ) {}

  async publish(room: Room, author: Login, sample: SamplePost): Promise<void> {
    const msAgo = sample.hoursAgo * HOUR_MS;
    // Files are saved before the first message is posted, so a failing save rejects while the room
    // is still untouched.
    const attachments = await this.#attachmentsOf(author, sample);
    // Outside walls this is false, and spreading false adds no field. On a wall each message of an
    // album carries the flag, unlike the text and the poll, which go with the first one alone.
    const wall = room.kind === "wall" && { wall_safe: !sample.grown };
    const first = {
      content: sample.text,
      ...(sample.poll && {
        poll: { options: sample.poll.options, anonymous: sample.poll.anonymous === true },
      }),
    };
    const written = attachments.map((attachment, at) => {
      const body = { ...attachment, ...(at === 0 && first), ...wall };
      const draft = compose(this.service, room, this.ids[author], body);
      // Each further attachment gets an offset one millisecond smaller, so the messages of an
      // album don't share one moment: for a post of an hour ago 3600000, 3599999 and so on.
      return post(this.service, room, this.ids[author], draft, { at: ago(msAgo - at) });
    });
    // The cast holds because #attachmentsOf gives at least one element, an empty object for a post
    // of mere text.
    const [leading, ...others] = written as [KeptMessage, ...KeptMessage[]];
    const messages = messagesOf(this.service, room);
    const viewed_by = this.#viewersOf(room, sample.hoursAgo);
    for (const other of others) messages.put({ ...other, viewed_by });
    messages.put({
      ...leading,
      viewed_by,
      reactions: this.#reactionsOf(sample.reactions),
      poll: this.#pollOf(leading, sample),
      comments_count: this.#comment(leading, sample.comments, msAgo),
    });
  }

  /** A picture that everybody may load, as channels have it. */
  async picture(owner: Login, name: ThingName): Promise<string> {
    return `/media/${await this.shelf.openCopy(owner, name)}`;
  }

  /**
   * A note wins over a drawing, and a drawing over things. Promise.all keeps the order of
   * `things`, so the first one named carries the text. An album_id is made for two files or more.
   */
  async #attachmentsOf(author: Login, { things = [], note, drawing }: SamplePost): Promise<Attachment[]> {
    if (note) return [await this.shelf.note(author, false)];
    if (drawing) return [await this.#draw(author)];
    const files = await Promise.all(things.map((name) => this.shelf.thing(author, name)));
    const album_id = files.length > 1 ? randomUUID() : undefined;
    return files.length > 0 ? files.map((file) => ({ ...file, album_id })) : [{}];
  }

  async #draw(author: Login): Promise<Attachment> {
    const drawing = { owner: this.ids[author], name: "graffiti.svg", open: true };
    const { id } = await this.service.files.save(drawing, [Buffer.from(drawSun())]);
    return { file_url: `/media/stickers/graffiti/${id}`, file_name: "graffiti.svg" };
  }

  /** The longer it stands there, the more have seen it. */
  #viewersOf(room: Room, hoursAgo: number): string[] {
    // A room without listed members counts all sample accounts as its readers.
    const readers = Object.keys(room.members);
    const people = readers.length > 0 ? readers : Object.values(this.ids);
    // With 6 readers, a post 8 hours old gets 6 × 12 / 24 = 3 viewers. From 20 hours on everybody
    // has seen it, and there is at least one viewer however fresh it is.
    return people.slice(0, Math.max(1, Math.round((people.length * Math.min(24, hoursAgo + 4)) / 24)));
  }

  #reactionsOf(text = ""): KeptReaction[] {
    return text
      .split(", ")
      .filter(Boolean)
      .map((reaction) => {
        // "❤️ katya anna, 🔥 boris" becomes two reactions, the first with two users. The emoji
        // doubles as the key.
        const [key = "", ...logins] = reaction.split(" ");
        return { key, emoji: key, users: logins.map((login) => this.ids[login as Login]) };
      });
  }

  /**
   * Starts from the posted poll, because the sample knows options by position alone: a vote {
   * anna: 1 } becomes Anna's id pointing to the id of the second option.
   */
  #pollOf({ poll }: KeptMessage, sample: SamplePost): KeptMessage["poll"] {
    if (!poll) return undefined;
    const votes = Object.entries(sample.poll?.votes ?? {}).map(([login, at]) => [
      this.ids[login as Login],
      poll.options[at]?.id,
    ]);
    return { ...poll, votes: Object.fromEntries(votes) };
  }

  /** Gives how many there are to read. */
  #comment({ id }: KeptMessage, text = "", postedMsAgo = 0): number {
    const lines = text.trim().split("\n").filter(Boolean);
    // Ids of the comments leading to the current one, by level. A reply's parent sits one level
    // above; at level 0 the index is -1, which finds nothing and gives null.
    const branch: string[] = [];
    const comments = lines.map((line, at): Comment => {
      const [, depth = "", login = "", content = ""] = COMMENT.exec(line) ?? [];
      const level = depth.replaceAll(" ", "").length;
      const comment: Comment = {
        id: randomUUID(),
        parent: branch[level - 1] ?? null,
        author: this.ids[login as Login],
        content: content === "×" ? "" : content,
        deleted: content === "×",
        created_at: ago((postedMsAgo * (lines.length - at)) / (lines.length + 1)),
      };
      // Replaces the id at this level and drops deeper ones, so a later reply can't attach to a
      // branch that has ended.
      branch.splice(level, Number.POSITIVE_INFINITY, comment.id);
      return comment;
    });
    // Comments marked "×" are stored too, without text, so that replies to them keep their parent;
    // they are left out of the count.
    for (const comment of comments) commentsOf(this.service, id).put(comment);
    return comments.filter(({ deleted }) => !deleted).length;
  }
}
