/** Social actions: what somebody did to somebody, said in one sentence, and played over the screen of the others. */
import { lazyScreen } from "@/components/kit";
import { lazyPart, lazySheet } from "@/platform/lazy";
import type { ActionPickerProps } from "./ActionPicker";
import type { ActionSheetProps } from "./ActionSheet";
import { ActionsWaiting } from "./ActionsWaiting";

export { ACTION_EFFECTS, normalizeActionFx } from "./fx";
export { ActionEffect, MessageActionEffect } from "./MessageActionEffect";
export { renderActionSentence } from "./sentence";

export const ActionPicker = lazyPart<ActionPickerProps>(() => import("./ActionPicker"), ActionsWaiting);
export const ActionSheet = lazySheet<ActionSheetProps>(() => import("./ActionSheet"));
/** The page /profile/actions. */
export const ProfileActions = lazyScreen(() => import("./editor/ProfileActions"));
