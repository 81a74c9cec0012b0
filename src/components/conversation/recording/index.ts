/**
 * Voice messages and round videos: the button in the composer that one holds, and what lies over the chat meanwhile. A
 * finished recording goes to the outbox, for the chat where it began. One broken off by leaving the chat or by a call
 * stands there as not sent, and so does a voice message during which the page ended. The composer shows `RecordStrip`
 * at all times and `RecordControls` while nothing is written, the window lays `FilmStage` over its feed.
 */
export { FilmStage } from "./FilmStage";
export { finishLockedRecording, RovContext, useIsRecordPanelOpen, useIsRecordPressed } from "./press-of";
export { RecordControls } from "./RecordControls";
export { RecordStrip } from "./RecordStrip";
