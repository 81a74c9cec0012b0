/*
 * Chooses how to draw what posts carry besides text. Several posts become an album, parted into a
 * grid of pictures, tracks and other files, while a single post goes through a chain of tests in
 * which the first match wins. Pictures and sounds are opened by the post's _key through the
 * actions of the surroundings, and files are saved straight to the device.
 */
import {
  AddAllToPlaylistButton,
  AudioAttachment,
  FileAttachment,
  ImageAttachment,
  isAudioFile,
  isImageFile,
  isVideoFile,
  PostAlbumGrid,
  VideoAttachment,
} from "@/components/content/attachments";
import { VideoNoteMessage } from "@/components/content/video-notes";
import {
  dimsOf,
  isGeoMessage,
  LocationBubble,
  partsOf,
  toMediaItem,
  VoiceMessagePlayer,
} from "@/components/conversation/row";
import { StickerView } from "@/components/stickers/animated";
import { saveFileToDevice } from "@/platform/files";
import { translate } from "@/platform/i18n";
import { useUploads } from "@/stores/conversation";
import type { PostCardProps } from "./context";
import { type PostRow, useSurroundings } from "./post";

/**
 * Nobody waits for the save or learns from here how it ended: the void drops whatever the call
 * returns.
 */
const save = (url: string, name: string): void => void saveFileToDevice(url, name);

const GRAFFITI = "/stickers/graffiti/";

interface PostAttachmentsProps extends Pick<PostCardProps, "feed"> {
  /** One post, or an album. */
  posts: readonly PostRow[];
}

/** What posts carry besides their text. */
export function PostAttachments({ feed, posts }: PostAttachmentsProps) {
  if (posts.length > 1) return <Album posts={posts} />;
  // An empty list ends here too, with nothing drawn.
  return posts[0] ? <Single feed={feed} post={posts[0]} /> : null;
}

function Sound({ post }: { post: PostRow }) {
  const { actions } = useSurroundings();
  // Held in a const so that the check for undefined still counts inside the callback, which
  // TypeScript wouldn't grant to actions.addToPlaylist. It is thus called without its object and
  // must not rely on "this".
  const { addToPlaylist } = actions;
  return (
    <AudioAttachment
      raw={post.file_url ?? ""}
      name={post.file_name}
      onSave={save}
      onPlay={() => actions.playAudio(post._key)}
      onAdd={addToPlaylist && !post.delivery ? () => addToPlaylist([post]) : undefined}
    />
  );
}

const PlainFile = ({ post }: { post: PostRow }) => (
  <FileAttachment raw={post.file_url ?? ""} name={post.file_name} onSave={save} />
);

/** Across the card, whole, and no larger than it is. */
function PostImage({ post }: { post: PostRow }) {
  const { actions } = useSurroundings();
  return (
    <ImageAttachment
      post
      raw={post.file_url ?? ""}
      name={post.file_name}
      dims={dimsOf(post)}
      preview={post.file_preview}
      onOpen={() => actions.openImageViewer(post._key)}
    />
  );
}

function Album({ posts }: { posts: readonly PostRow[] }) {
  const { actions } = useSurroundings();
  const { addToPlaylist } = actions;
  const { media: pictures, audio, files } = partsOf(posts);
  // Only the pictures go through this hook; tracks and files are drawn from the posts as they were
  // handed in.
  const media = useUploads(pictures);
  // Offered from two tracks on, and only once all are published: one still under way withholds it
  // for the whole album, though the published tracks keep their own buttons. Two tracks and a PDF
  // count as 2.
  const mayAddAll = audio.length > 1 && audio.every(({ delivery }) => !delivery);
  return (
    <>
      {media.length > 0 && (
        <PostAlbumGrid
          items={media.map(toMediaItem)}
          onOpen={(_url, _name, key) => actions.openImageViewer(key)}
        />
      )}
      {audio.map((post) => (
        <Sound key={post._key} post={post} />
      ))}
      {mayAddAll && addToPlaylist && (
        <AddAllToPlaylistButton count={audio.length} onClick={() => addToPlaylist(audio)} />
      )}
      {files.map((post) => (
        <PlainFile key={post._key} post={post} />
      ))}
    </>
  );
}

/**
 * The order of the tests matters: a post may meet several of them, and only the first one is
 * drawn. Whatever needs no file_url has to come before the check for it.
 */
function Single({ feed, post }: { feed: PostAttachmentsProps["feed"]; post: PostRow }) {
  const { actions } = useSurroundings();
  const { _key: key, file_url, file_name, download_only, video_url, voice_url, sticker } = post;
  if (video_url) {
    return (
      <VideoNoteMessage
        id={key}
        url={video_url}
        seconds={post.video_duration ?? 0}
        own={false}
        mirror={post.video_mirror}
        flip={post.video_flip}
        poster={post.video_poster}
        chatId={feed.chatId}
        sender={post.sender ?? null}
        at={post.created_at}
      />
    );
  }
  if (voice_url) {
    return (
      <VoiceMessagePlayer
        id={post.id}
        url={voice_url}
        seconds={post.voice_duration ?? 0}
        play={(fromSeconds) => actions.playAudio(key, fromSeconds)}
      />
    );
  }
  // A sticker without an address falls through to the tests below. An empty emoji is replaced by
  // the word, just as a missing one is.
  if (sticker?.file_url) {
    return (
      <StickerView url={sticker.file_url} alt={sticker.emoji || translate("Стикер")} className="size-32" />
    );
  }
  if (isGeoMessage(post)) return <LocationBubble lat={Number(post.geo_lat)} lng={Number(post.geo_lng)} />;
  if (!file_url) return null;
  // Must come before the test for pictures: a drawing may end in .png and would else be taken for
  // one.
  if (file_url.includes(GRAFFITI)) {
    return (
      <button
        type="button"
        aria-label={translate("Граффити")}
        onClick={() => actions.openImageViewer(key)}
        className="press size-44 max-w-full self-start"
      >
        <StickerView url={file_url} className="size-full" />
      </button>
    );
  }
  // With download_only, pictures and videos skip their previews and end as a plain file. The test
  // for tracks doesn't look at it, so those can still be played.
  if (!download_only && isImageFile(file_name, file_url)) {
    return <PostImage post={post} />;
  }
  if (isAudioFile(file_name, file_url)) return <Sound post={post} />;
  // Used twice: VideoAttachment gets it as its "instead", and it is the last resort for a file
  // that no test has claimed.
  const plain = <PlainFile post={post} />;
  if (!download_only && isVideoFile(file_name, file_url)) {
    return (
      <VideoAttachment post raw={file_url} dims={dimsOf(post)} poster={post.poster_url} instead={plain} />
    );
  }
  return plain;
}
