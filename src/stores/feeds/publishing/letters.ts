/** A post on its way: what of it outlives the page, and how it looks meanwhile. */
import { newUuid, newUuids } from "@/platform/ids";
import { mediaUrl } from "@/server/api";
import type { UploadResult } from "@/server/api/records";
import {
  type Attachment,
  type Content,
  courierFor,
  type Outgoing,
  type Recording,
  type Row,
} from "@/stores/conversation";
import type { Letter } from "@/stores/outgoing";
import { ownProfile } from "@/stores/profile";
import type { Feed, PostDraft } from "../types";

export interface PostBody {
  /** The same for all posts made of one press, such as several files. */
  batch: string;
  isWall: boolean;
  createdAt: string;
  text: string;
  sound: PostDraft["sound"];
  /** What there is to say of the letter's only file. */
  attachment?: Pick<Attachment, "id" | "mode" | "dims" | "remote" | "isRaw">;
  recording?: Omit<Recording, "file">;
  albumId?: string | null;
  post?: Outgoing["post"];
  /** The text was changed after a first try had gone out with the old one. */
  isChanged?: boolean;
  /** The file lies on the server by now. */
  uploaded?: UploadResult;
}

export type PostLetter = Pick<Letter<PostBody>, "id" | "line" | "body" | "files">;

/** Each letter's file with its local address, made once per page. */
const sources = new Map<string, Attachment | Recording>();

export const forgetSource = (id: string): void => void sources.delete(id);

function sourceOf({ id, body: { attachment, recording }, files: [file] }: PostLetter) {
  const known = sources.get(id);
  if (known || !file) return known;
  const { remote } = attachment ?? {};
  const url = remote?.file_url ? mediaUrl(remote.file_url) : attachment && URL.createObjectURL(file);
  const source = (recording ? { ...recording, file } : { ...attachment, file, url }) as
    | Attachment
    | Recording;
  sources.set(id, source);
  return source;
}

export function contentOf(letter: PostLetter): Content {
  const { text, sound, recording } = letter.body;
  const source = sourceOf(letter);
  if (recording) return { recording: source as Recording };
  return { text, entities: [], files: source ? [source as Attachment] : [], ...(sound && { sound }) };
}

/** As the feed shows it until the server has it. */
export function drawPost(letter: PostLetter): Row {
  const { id, line, body } = letter;
  const content = contentOf(letter);
  const [look] = courierFor(content).draw(content, line);
  const profile = ownProfile.get();
  return {
    id: `pending-${id}`,
    _key: id,
    client_id: id,
    sender_id: profile?.id,
    ...(profile && {
      sender: { id: profile.id, username: profile.username, avatar_url: profile.avatar_url },
    }),
    created_at: body.createdAt,
    delivery: { state: "sending" },
    ...look,
    ...(body.attachment && { album_id: body.albumId }),
  };
}

/** One letter for each post that the server will make of the draft; the first one has the text. */
export function lettersOf({ chatId, isWall }: Feed, draft: PostDraft): PostLetter[] {
  const { text, files, sound, poll, wallSafe } = draft;
  const content: Content = { text, entities: [], files };
  const rows = courierFor(content).draw(content, chatId);
  const now = Date.now();
  const batch = newUuid();
  const ids = newUuids(rows.length);
  return rows.map((row, at) => {
    const id = ids[at]!;
    const attachment = files[at];
    if (attachment) sources.set(id, attachment);
    const { file, url: _, ...kept } = attachment ?? {};
    const body: PostBody = {
      batch,
      isWall,
      createdAt: new Date(now + at).toISOString(),
      text: at === 0 ? text : "",
      sound: at === 0 ? sound : null,
      ...(attachment && { attachment: kept as PostBody["attachment"], albumId: row.album_id }),
      post: { ...(isWall && { wall_safe: wallSafe === true }), ...(poll && { poll }) },
    };
    return { id, line: chatId, body, files: file ? [file] : [] };
  });
}

export function letterOfRecording({ chatId, isWall }: Feed, { file, ...recording }: Recording): PostLetter {
  const createdAt = new Date().toISOString();
  const id = newUuid();
  const body: PostBody = { batch: id, isWall, createdAt, text: "", sound: null, recording };
  return { id, line: chatId, body, files: [file] };
}
