import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { Message, TextEntity, UploadResult } from "@/server/api/records";
import type { ProgressCallback } from "@/server/http";
import { loadSecretChats, type SecretMediaMeta, type SecretPayload } from "@/server/secret";
import { conversationOf } from "../conversations";
import type { Courier, Parcel } from "../sending/courier";
import { fileToUpload } from "../sending/picked-file";
import type { Attachment, Content, Recording, Row } from "../types";
import { requireKey, secretAccessOf } from "./access";
import { keepSecretFile } from "./files";
import { decryptedPayloads, type FileDescription, secretMediaFields } from "./payloads";

type Written = Extract<Content, { files: unknown }>;
type Recorded = Extract<Content, { recording: unknown }>;

/** A file is sealed in one piece, in memory. */
const MAX_FILE_BYTES = 50 * 1024 * 1024;

/** Encrypts what only the two devices may read. */
export async function seal(chatId: string, payload: SecretPayload): Promise<string> {
  const key = await requireKey(chatId);
  const cipher = await (await loadSecretChats()).encryptPayload(key, payload);
  // kept before the message is sent: its record may come back faster than the answer
  decryptedPayloads.set(cipher, payload);
  return cipher;
}

/** An own message in plain text, until the server's record brings the encrypted one. */
const drawn = (fields: Partial<Message>): Pick<Row, "opened"> => ({
  opened: { cipher: "", state: "ready", fields },
});

async function postSealed(
  { chatId, copy, replyToId, options }: Parcel,
  { t, e, m }: { t: string; e: readonly TextEntity[]; m?: SecretMediaMeta },
  file: Record<string, unknown> = {},
): Promise<Partial<Message>> {
  const quote = copy.reply_to?.quote;
  const cipher = await seal(chatId, { t, e: [...e], ...(quote && { q: quote }), ...(m && { m }) });
  // where the server names no copy, only the sealed text tells that a message is this one: each try has another
  conversationOf(chatId).begin(copy._key, { sign: cipher });
  const answered = copy.reply_to ? replyToId : null;
  return api.sendSecretMessage.with(options)(chatId, cipher, answered, { client_id: copy._key, ...file });
}

const textCourier: Courier<Written> = {
  isInTurn: true,
  isGivenBack: true,
  draw: ({ text, entities }) => [drawn({ content: text, entities: [...entities] })],
  post: (parcel) => {
    const { text: t, entities: e } = parcel.message.content as Written;
    return postSealed(parcel, { t, e });
  },
};

/** The keys of uploaded files, until their messages carry them to the other side. */
const keysOfFiles = new WeakMap<UploadResult, SecretMediaMeta>();

/** Seals a file with a key of its own before it leaves the device. */
async function uploadSealed(
  file: File,
  description: FileDescription,
  onProgress: ProgressCallback,
  signal: AbortSignal,
): Promise<UploadResult> {
  const { blob, key, iv } = await (await loadSecretChats()).encryptFile(file);
  const sealed = new File([blob], "secret.bin", { type: "application/octet-stream" });
  const uploaded = await api.uploadFile(sealed, null, onProgress, false, signal);
  const media = { ...description, key, iv, size: file.size };
  keysOfFiles.set(uploaded, media);
  return uploaded;
}

/** The message that brings the key of its file. */
function postFile(parcel: Parcel): Promise<Partial<Message>> {
  const { copy, file } = parcel;
  const { content, entities } = copy.opened!.fields;
  const m = file && keysOfFiles.get(file);
  if (!m) throw new Error("A sealed file without its key can't be opened by anybody");
  // the server's record then shows the file that is on the screen already
  keepSecretFile(parcel.chatId, m.key, m, addressOf(copy));
  const { file_url, file_size } = file;
  return postSealed(parcel, { t: content ?? "", e: entities ?? [], m }, { file_url, file_size });
}

/** The file's address on this device. */
const addressOf = ({ opened }: Row): string => {
  const { file_url, voice_url, video_url } = opened?.fields ?? {};
  return file_url || voice_url || video_url || "";
};

function kindOf({ mode, file }: Attachment): SecretMediaMeta["k"] {
  if (mode === "photo") return file.type.startsWith("video/") ? "video" : "image";
  return mode;
}

const NAMELESS: Partial<Record<SecretMediaMeta["k"], string>> = { image: "photo.jpg", video: "video.mp4" };

function describeAttachment(attachment: Attachment): FileDescription {
  const { file, dims } = attachment;
  const k = kindOf(attachment);
  return {
    k,
    mime: file.type || "application/octet-stream",
    name: file.name || NAMELESS[k] || "file",
    w: dims?.w ?? null,
    h: dims?.h ?? null,
  };
}

function withoutTooLarge(files: readonly Attachment[]): readonly Attachment[] {
  const fitting = files.filter(({ file }) => file.size <= MAX_FILE_BYTES);
  if (fitting.length < files.length) toast.error(translate("В секретный чат — файлы до 50 МБ"));
  return fitting;
}

const fileCourier: Courier<Written> = {
  isInTurn: false,
  isGivenBack: false,
  draw: ({ text, entities, files }) =>
    withoutTooLarge(files).map((attachment, at) => ({
      source: attachment,
      delivery: { state: "queued", percent: 0 },
      ...(attachment.dims && { _dims: attachment.dims }),
      ...drawn({
        content: at === 0 ? text : "",
        entities: at === 0 ? [...entities] : [],
        ...secretMediaFields(
          { ...describeAttachment(attachment), size: attachment.file.size },
          // an address of its own: the tray releases its one when it is emptied
          URL.createObjectURL(attachment.file),
        ),
      }),
    })),
  async upload(copy, onProgress, signal) {
    const attachment = copy.source as Attachment;
    const description = describeAttachment(attachment);
    const thumb = description.k === "image" && (await (await loadSecretChats()).imageThumb(addressOf(copy)));
    const file = await fileToUpload(attachment);
    return uploadSealed(file, { ...description, ...thumb }, onProgress, signal);
  },
  post: postFile,
};

function describeRecording({ kind, file, seconds, mirror, flip }: Recording): FileDescription {
  return kind === "video"
    ? { k: "round", mime: file.type || "video/mp4", name: "round.mp4", dur: seconds, mi: mirror, fl: flip }
    : { k: "voice", mime: file.type || "audio/webm", name: "voice", dur: seconds };
}

const recordingCourier: Courier<Recorded> = {
  isInTurn: false,
  isGivenBack: false,
  draw: ({ recording }) => [
    {
      source: recording,
      delivery: { state: "queued", percent: 0 },
      ...drawn({
        content: "",
        ...secretMediaFields(describeRecording(recording), URL.createObjectURL(recording.file)),
      }),
    },
  ],
  async upload(copy, onProgress, signal) {
    const recording = copy.source as Recording;
    const description = describeRecording(recording);
    const th = description.k === "round" && (await (await loadSecretChats()).videoThumb(recording.file));
    return uploadSealed(recording.file, { ...description, ...(th && { th }) }, onProgress, signal);
  },
  post: postFile,
};

const refuse = (reason: string): null => {
  toast.error(reason);
  return null;
};

/** How something goes out sealed; null, with the reason on screen, for what can't. */
export function sealedCourierFor(chatId: string, content: Content): Courier | null {
  if (!secretAccessOf(chatId).state.get()?.key)
    return refuse(translate("Ключ этого секретного чата не на этом устройстве"));
  if ("recording" in content) return recordingCourier as Courier;
  // stickers, places and the like are put together by the server, which can't encrypt
  if (!("files" in content)) return null;
  if (content.sound) return refuse(translate("Звуки в секретный чат не отправляются"));
  return (content.files.length > 0 ? fileCourier : textCourier) as Courier;
}
