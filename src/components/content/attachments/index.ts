/**
 * What messages and posts attach: pictures, videos, sounds, files, albums. Nothing loads before it comes near the
 * screen. Call `rememberSignedUrls` with a record's `signed` before drawing its media.
 */

export { AlbumTile, type AlbumTileProps, type MediaItem, type OpenItem } from "./AlbumTile";
export { AddAllToPlaylistButton, AudioAttachment, type AudioAttachmentProps } from "./AudioAttachment";
export { albumRowSizes } from "./album-layout";
export {
  MessageAlbumGrid,
  type MessageAlbumGridProps,
  PostAlbumGrid,
  type PostAlbumGridProps,
} from "./albums";
export { fitMediaBox, type MediaDims, mediaDims, messageMediaBoxStyle, postMediaBoxStyle } from "./boxes";
export { FileAttachment, type FileAttachmentProps } from "./FileAttachment";
export { FullscreenVideo, type FullscreenVideoProps } from "./FullscreenVideo";
export { ImageAttachment, type ImageAttachmentProps } from "./ImageAttachment";
export { isAudioFile, isImageFile, isVideoFile } from "./kinds";
export { BlurredPreview, MediaPlaceholder } from "./placeholders";
export type { LocalMedia } from "./useAttachedMedia";
export { VideoAttachment, type VideoAttachmentProps } from "./VideoAttachment";
export { VideoFirstFrame, VideoPreview, type VideoPreviewProps } from "./VideoPreview";
