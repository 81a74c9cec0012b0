/** How texts carry their formatting: the marks people type, the entities that are sent, the links in between. */
export { findAddresses, withScheme } from "./addresses";
export { customEmojiAtParts, isCustomEmojiUrl, remapCustomEmojiEntities } from "./custom-emoji";
export { type EditableMarkup, entitiesToMarkup, toggleMarkInSelection } from "./editing";
export {
  coverRange,
  type InsertedEmoji,
  insertIntoRanges,
  moveRanges,
  moveRangesWithMark,
  trimmedEmojiRanges,
} from "./emoji-ranges";
export { isMarkType, MARKS, type MarkType } from "./marks";
export { type CustomEmojiRange, type MarkupResult, parseMarkup, parseMarkupKeepingEntities } from "./parsing";
export { plainTextPreview } from "./preview";
export {
  type CardLink,
  type ContentLinkRef,
  findCardLink,
  parseAppLink,
  parseChannelLink,
  parseContentLink,
  parsePlaylistLink,
  parseProfileLink,
  parseStationLink,
} from "./share-links";
export { hashText, SCRAMBLE_ALPHABET, scrambleWords, seededRandom, zalgoText } from "./transforms";
