import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { Message, TextEntity } from "@/server/api/records";
import { loadSecretChats, type SecretMediaMeta, type SecretPayload } from "@/server/secret";
import { conversationOf } from "../conversations";
import type { Courier, Parcel } from "../sending/courier";
import type { Attachment, Content, Delivery, Recording, Row } from "../types";
import { uploadAborts } from "../upload-aborts";
import { requireKey, secretAccessOf } from "./access";
import { decryptedPayloads, type FileDescription, secretMediaCache, secretMediaFields } from "./payloads";

type Written = Extract<Content, { files: unknown }>;
type Recorded = Extract<Content, { recording: unknown }>;

/** A file is sealed in one piece, in memory. */
const MAX_FILE_BYTES = 50 * 1024 * 1024;

/** What only the two devices can read. */
export async function seal(chatId: string, payload: SecretPayload): Promise<string> {
  const key = await requireKey(chatId);
  const cipher = await (await loadSecretChats()).encryptPayload(key, payload);
  // before the server has it: its record may come back faster than the answer
  decryptedPayloads.set(cipher, payload);
  return cipher;
}

/** An own message as it reads, until the server's record comes with its sealed text. */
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

/** The end of each chat's queue of files: they go one after another, and texts don't wait for them. */
const lines = new Map<string, Promise<unknown>>();

function inLine<T>(chatId: string, act: () => Promise<T>): Promise<T> {
  const turn = (lines.get(chatId) ?? Promise.resolve()).then(act);
  lines.set(
    chatId,
    turn.catch(() => {}),
  );
  return turn;
}

/** Seals a file with a key of its own, uploads it, and sends that key in a sealed message. */
async function postFile(
  parcel: Parcel,
  file: File,
  describe: () => Promise<FileDescription>,
  caption: { t: string; e: readonly TextEntity[] },
): Promise<Partial<Message>> {
  const { chatId, copy } = parcel;
  const { change } = conversationOf(chatId);
  const signal = uploadAborts.start(copy._key);
  const show = (delivery: Delivery) =>
    signal.aborted || change(copy._key, (row) => (row.delivery ? { ...row, delivery } : row));
  show({ state: "queued", percent: 0 });
  try {
    return await inLine(chatId, async () => {
      signal.throwIfAborted();
      show({ state: "uploading", percent: 0 });
      await requireKey(chatId);
      const description = await describe();
      const { blob, key, iv } = await (await loadSecretChats()).encryptFile(file);
      const sealed = new File([blob], "secret.bin", { type: "application/octet-stream" });
      const { file_url, file_size } = await api.uploadFile(
        sealed,
        null,
        (percent) => show({ state: "uploading", percent }),
        false,
        signal,
      );
      signal.throwIfAborted();
      show({ state: "processing", percent: 100 });
      const m = { ...description, key, iv, size: file.size };
      // the record will find the file that is shown already
      secretMediaCache.set(key, secretMediaFields(m, addressOf(copy)));
      return postSealed(parcel, { ...caption, m }, { file_url, file_size });
    });
  } finally {
    uploadAborts.done(copy._key, signal);
  }
}

/** Where the own file lies while and after it is sent. */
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
          // its own: the tray's goes with the tray
          URL.createObjectURL(attachment.file),
        ),
      }),
    })),
  post: (parcel) => {
    const attachment = parcel.copy.source as Attachment;
    const { content, entities } = parcel.copy.opened!.fields;
    const describe = async (): Promise<FileDescription> => {
      const description = describeAttachment(attachment);
      if (description.k !== "image") return description;
      const { imageThumb } = await loadSecretChats();
      return { ...description, ...(await imageThumb(addressOf(parcel.copy))) };
    };
    return postFile(parcel, attachment.file, describe, { t: content ?? "", e: entities ?? [] });
  },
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
  post: (parcel) => {
    const recording = parcel.copy.source as Recording;
    const describe = async (): Promise<FileDescription> => {
      const description = describeRecording(recording);
      if (description.k !== "round") return description;
      const { videoThumb } = await loadSecretChats();
      return { ...description, th: await videoThumb(recording.file) };
    };
    return postFile(parcel, recording.file, describe, { t: "", e: [] });
  },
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
  // whatever else there is only the server can put together
  if (!("files" in content)) return null;
  if (content.sound) return refuse(translate("Звуки в секретный чат не отправляются"));
  return (content.files.length > 0 ? fileCourier : textCourier) as Courier;
}
