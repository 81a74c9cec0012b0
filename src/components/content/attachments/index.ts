/**
 * What messages and posts attach: pictures, videos, sounds, files, albums. Nothing loads before it comes near the
 * screen. Call `rememberSignedUrls` with a record's `signed` before drawing its media.
 */

export { AlbumTile, type MediaItem } from "./AlbumTile";
export { AddAllToPlaylistButton, AudioAttachment } from "./AudioAttachment";
export { albumRowSizes } from "./album-layout";
export { MessageAlbumGrid, PostAlbumGrid } from "./albums";
export { fitMediaBox, type MediaDims, mediaDims, messageMediaBoxStyle, postMediaBoxStyle } from "./boxes";
export { FileAttachment } from "./FileAttachment";
export { FullscreenVideo } from "./FullscreenVideo";
export { ImageAttachment } from "./ImageAttachment";
export { isAudioFile, isImageFile, isPictureFile, isVideoFile } from "./kinds";
export { BlurredPreview, MediaPlaceholder } from "./placeholders";
export { VideoAttachment } from "./VideoAttachment";
export { VideoFirstFrame, VideoPreview } from "./VideoPreview";
