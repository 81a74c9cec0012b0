/** Texts of messages, posts and comments as people see them. */
export { copyCodeText } from "./code";
export { LinkifiedText, type LinkifiedTextProps } from "./LinkifiedText";
export { RichText, type RichTextProps } from "./RichText";
export { TranslatedText } from "./TranslatedText";
