/** Texts of messages, posts and comments as people see them. */
export { LinkifiedText } from "./LinkifiedText";
export { RichText, type RichTextProps } from "./RichText";
export { TranslatedText } from "./TranslatedText";
