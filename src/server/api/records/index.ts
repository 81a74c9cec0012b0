/**
 * The server's records as they come over the wire, keys and all. The client and the local service share
 * these types and nothing else. A field marked optional or null may really be missing: look before you trust.
 */
export type * from "./account";
export type * from "./actions";
export type * from "./chat";
export type * from "./feed";
export type * from "./ideas";
export type * from "./inline";
export type * from "./message";
export type * from "./metrics";
export type * from "./mini-apps";
export type * from "./music";
export type * from "./people";
export type * from "./pets";
export type * from "./saved";
export type * from "./scheduled";
export type * from "./sounds";
export type * from "./stickers";
export type * from "./theme";
export type * from "./translation";
export type * from "./updates";
export type * from "./upload";
export type * from "./vibe";
export type * from "./wallpaper";
