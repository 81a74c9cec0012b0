/*
 * Sends picked files. `draw` makes one queued row for each file, `upload` brings the file of a row
 * to the server, and `post` sends the message with what the upload gave. The attachment travels in
 * the row's `source`, from which the two later steps read it back.
 */
import { newUuid } from "@/platform/ids";
import { appLog } from "@/platform/log";
import { api } from "@/server/api";
import type { Attachment, Row } from "../types";
import type { Courier } from "./courier";
import { fileToUpload } from "./picked-file";
import { type TextContent, wordsOf } from "./text";

const ALBUM_SIZE = 10;

/** The album of each file; a file on its own has none. */
function albumsFor(count: number): Array<string | null> {
  // One entry for each album: 21 files give three, and the last is null, as 21 - 2 * 10 leaves a
  // single file.
  const ids = Array.from({ length: Math.ceil(count / ALBUM_SIZE) }, (_, album) =>
    count - album * ALBUM_SIZE > 1 ? newUuid() : null,
  );
  // Files 0 to 9 take the first entry, file 10 the second. The null of a lone file passes through;
  // `!` only quiets the type.
  return Array.from({ length: count }, (_, at) => ids[Math.floor(at / ALBUM_SIZE)]!);
}

const attachmentOf = ({ source }: Row): Attachment => source as Attachment;

export const fileCourier: Courier<TextContent> = {
  isInTurn: false,
  isGivenBack: false,
  draw({ text, entities, sound, files }) {
    const albums = albumsFor(files.length);
    return files.map((attachment, at) => ({
      // what is written stands under the first one
      ...(at === 0 && { content: text || null, entities: [...entities], sound: sound ?? null }),
      file_url: attachment.url,
      file_name: attachment.file.name,
      download_only: attachment.mode === "file",
      album_id: albums[at],
      ...(attachment.dims && { _dims: attachment.dims }),
      source: attachment,
      delivery: { state: "queued", percent: 0 },
    }));
  },
  async upload(copy, onProgress, signal) {
    const { mode, remote } = attachmentOf(copy);
    // A file that is on the server already isn't sent again; `post` uses its stored fields.
    if (remote) return remote;
    const file = await fileToUpload(attachmentOf(copy));
    appLog.info(`attach upload start ${mode} ${Math.round(file.size / 1024)}KB`);
    try {
      // A video picked in "file" mode goes up without this request.
      const compress = mode === "video" ? "video" : null;
      const uploaded = await api.uploadFile(file, compress, onProgress, false, signal);
      appLog.info(`attach upload ok ${mode} url=${uploaded.file_url ? 1 : 0}`);
      return uploaded;
    } catch (error) {
      if (signal.aborted) appLog.info(`attach upload отменена ${mode}`); // not shown
      // The failure must reach the caller: swallowed, it would look like a finished upload without
      // a result.
      throw error;
    }
  },
  post(parcel) {
    const { copy, file: uploaded = {}, options } = parcel;
    const { file, dims } = attachmentOf(copy);
    // What the upload gave wins, and the local name, size and dimensions only fill gaps.
    return api.sendMessageWithFile.with(options)({
      ...wordsOf(parcel),
      download_only: copy.download_only,
      file: {
        ...uploaded,
        file_name: uploaded.file_name ?? file.name,
        file_size: uploaded.file_size ?? file.size,
        width: uploaded.width ?? dims?.w,
        height: uploaded.height ?? dims?.h,
        album_id: copy.album_id ?? undefined,
      },
    });
  },
};
