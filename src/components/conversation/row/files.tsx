/*
 * Draws the files of a row, either one by one or as an album's groups. `AlbumFiles` takes the
 * groups already sorted: media goes into one grid, sounds and other files follow as separate
 * lines. `SingleFile` picks one form for its message and falls back to a plain file. Both get
 * their actions from `RowContext`, so they must be drawn inside it.
 */
import { use } from "react";
import {
  AddAllToPlaylistButton,
  AudioAttachment,
  FileAttachment,
  ImageAttachment,
  isAudioFile,
  isVideoFile,
  type MediaItem,
  MessageAlbumGrid,
  mediaDims,
  VideoAttachment,
} from "@/components/content/attachments";
import { toggleMark } from "@/components/conversation/state";
import { saveFileToDevice } from "@/platform/files";
import { type Delivery, type Row, useUploads } from "@/stores/conversation";
import type { RowContent } from "./content";
import { RowContext } from "./context";

/**
 * Drops the promise, so a caller can't wait for the save or learn its result.
 */
const save = (url: string, name: string): void => void saveFileToDevice(url, name);

/**
 * Dimensions held on the row come first; the file's width and height are used only when `_dims` is
 * null or undefined.
 */
export const dimsOf = ({ _dims, file_width, file_height }: Row) =>
  _dims ?? mediaDims(file_width, file_height);

/** As tiles expect it: waiting and processing are negative numbers. */
function progressOf(delivery: Delivery | undefined): number | null {
  // The negative numbers can't be mistaken for a percentage, where 0 means an upload that has just
  // begun. A failed or absent delivery gives null here, and `toMediaItem` then turns the failed
  // one into 0.
  if (delivery?.state === "queued") return -1;
  if (delivery?.state === "processing") return -2;
  return delivery?.state === "uploading" ? delivery.percent : null;
}

/**
 * A failed file is `pending` as well as `failed`, since any delivery at all counts as pending.
 */
export const toMediaItem = (row: Row): MediaItem => ({
  // not the id: a tile stays when its message gets one from the server
  id: row._key,
  raw: row.file_url ?? "",
  name: row.file_name ?? null,
  dims: dimsOf(row),
  poster: row.poster_url ?? null,
  preview: row.file_preview ?? null,
  pending: row.delivery !== undefined,
  progress: row.delivery?.state === "failed" ? 0 : progressOf(row.delivery),
  failed: row.delivery?.state === "failed",
});

function Sound({ row, isOwn }: { row: Row; isOwn: boolean }) {
  const { actions, kind } = use(RowContext);
  // A sound from a secret chat, or one that still has a delivery, gets no way into the playlist.
  const mayAdd = kind !== "secret" && !row.delivery;
  return (
    <AudioAttachment
      raw={row.file_url ?? ""}
      name={row.file_name}
      isOwn={isOwn}
      onSave={save}
      onPlay={() => actions.play(row._key)}
      onAdd={mayAdd ? () => actions.addToPlaylist([row._key]) : undefined}
    />
  );
}

const PlainFile = ({ row, isOwn }: { row: Row; isOwn: boolean }) => (
  <FileAttachment raw={row.file_url ?? ""} name={row.file_name} isOwn={isOwn} onSave={save} />
);

export function AlbumFiles({ album, isOwn }: { album: NonNullable<RowContent["album"]>; isOwn: boolean }) {
  const { actions, kind } = use(RowContext);
  const { audio, files } = album;
  const media = useUploads(album.media);
  // The button below needs two sounds in the album but counts only the sent ones: of three with
  // one still uploading, it offers to add 2. In a secret chat the list is empty, so it doesn't
  // appear.
  const sent = kind === "secret" ? [] : audio.filter(({ delivery }) => !delivery);
  return (
    <>
      {media.length > 0 && (
        <MessageAlbumGrid
          items={media.map(toMediaItem)}
          onOpen={(url, _name, key) => actions.openMedia(key, url)}
        />
      )}
      {audio.map((row) => (
        <Sound key={row._key} row={row} isOwn={isOwn} />
      ))}
      {audio.length > 1 && sent.length > 0 && (
        <AddAllToPlaylistButton
          count={sent.length}
          onClick={() => actions.addToPlaylist(sent.map(({ _key }) => _key))}
        />
      )}
      {files.map((row) => (
        <PlainFile key={row._key} row={row} isOwn={isOwn} />
      ))}
    </>
  );
}

/** The file of a message that is no album. */
export function SingleFile({ content, isOwn }: { content: RowContent; isOwn: boolean }) {
  const { actions, marks } = use(RowContext);
  const { message, isPicture } = content;
  const { _key, file_url, file_name, file_preview, poster_url, download_only } = message;
  if (!file_url) return null;
  if (isPicture) {
    return (
      <ImageAttachment
        raw={file_url}
        name={file_name}
        dims={dimsOf(message)}
        preview={file_preview}
        onOpen={(url) => actions.openMedia(_key, url)}
        onError={() => toggleMark(marks, "brokenImages", _key)}
      />
    );
  }
  // A picture that failed to load also gets this far: its `brokenImages` mark, passed to
  // `contentOf` as `isBroken`, makes `isPicture` false, and the file is then drawn in one of the
  // forms below.
  if (isAudioFile(file_name, file_url)) return <Sound row={message} isOwn={isOwn} />;
  const plain = <PlainFile row={message} isOwn={isOwn} />;
  // The `download_only` flag keeps a video out of the player and leaves it a plain file, just as
  // `partsOf` puts such a video among an album's files.
  if (!download_only && isVideoFile(file_name, file_url)) {
    return <VideoAttachment raw={file_url} dims={dimsOf(message)} poster={poster_url} instead={plain} />;
  }
  return plain;
}
