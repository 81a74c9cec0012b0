export { ChatPickerSheet } from "./ChatPicker";
export type { ChatPickerSheetProps, PickedTarget } from "./ChatPickerSheet";
export { ShareTrackButton } from "./ShareTrackButton";
export { type ForwardTarget, forwardTargets, type TargetKind } from "./targets";
