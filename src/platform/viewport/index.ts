export {
  addBackAction,
  backActions,
  backPreCheck,
  historyIndex,
  isPhoneBackOwned,
  noteScreen,
  ownPhoneBack,
  screenBefore,
  startHistoryIndex,
  stepBack,
  useBackAction,
} from "./back";
export { coverPage, isPageCovered, onPageWanted, showPage } from "./cover";
export { isOnDragged } from "./drags";
export { leaveFullScreen } from "./full-screen";
export { centreFocusedFields, updateAppHeight, watchAppHeight } from "./height";
export {
  belowKeyboardHeight,
  imeHeight,
  onInsetsChange,
  refreshInsets,
  syncAndroidInsets,
  webViewHeight,
} from "./insets";
export { keyboardSync } from "./keyboard/sync";
export { useKeyboardInset } from "./keyboard/tell";
export { useNarrowScreen, WIDE_SCREEN_QUERY } from "./narrow";
export { useReturnedFocus } from "./returned-focus";
export { useScrollRestore } from "./scroll";
export { isTextFocused } from "./text-fields";
