/** What every screen is made of. */
export {
  Avatar,
  AvatarFallback,
  AvatarImage,
  type AvatarProps,
  AvatarRoot,
} from "./Avatar";
export { useAutoGrowTextarea } from "./auto-grow";
export {
  AVATAR_COLORS,
  AVATAR_SHAPES,
  type AvatarColor,
  type AvatarShape,
  avatarHash,
  avatarLook,
  DefaultAvatarShape,
} from "./avatar-shapes";
export {
  Button,
  type ButtonProps,
  type ButtonSize,
  type ButtonVariant,
  buttonLook,
  IconButton,
  type IconButtonProps,
} from "./Button";
export { Card, CardContent, CardDescription, CardFooter, CardHeader, CardTitle } from "./Card";
export { CheckBox, type CheckBoxProps } from "./CheckBox";
export { classes } from "./classes";
export { askConfirm } from "./confirm";
export {
  Dialog,
  DialogClose,
  DialogContent,
  type DialogContentProps,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogTitle,
} from "./Dialog";
export { FullScreenLayer, type FullScreenLayerProps } from "./FullScreenLayer";
export {
  Input,
  Label,
  SearchField,
  type SearchFieldProps,
  Select,
  type SelectProps,
  Slider,
  type SliderProps,
  Switch,
  type SwitchProps,
  TextArea,
} from "./fields";
export { focusSheet } from "./focus-sheet";
export { useGlassHeaderHeight } from "./glass-header";
export { HeaderButton } from "./HeaderButton";
export { APP_ICONS, ICON_TRANSFORMS, type IconName } from "./icons";
export {
  LiftedLayer,
  type LiftedLayerProps,
  readScreenRoom,
  type ScreenRoom,
} from "./LiftedLayer";
export { growing, LiftedCopy, LiftedMenu, travelMs } from "./LiftedParts";
export { LoopVideo, type LoopVideoProps } from "./LoopVideo";
export { APP_LOGO_URL } from "./logo";
export { MaskIcon, type MaskIconProps } from "./MaskIcon";
export { Menu, MenuItem, MenuSeparator } from "./Menu";
export { type LongPressMenuItem, MenuPanel, type MenuPanelProps } from "./MenuPanel";
export { MissingPart } from "./MissingPart";
export { Badge, Chip } from "./marks";
export { animatedFallbackUrl, isAnimatedMedia, videoFromPoster } from "./media";
export { useNextButton } from "./next-button";
export { useOwnTaps } from "./own-taps";
export { BackButton, PageHeader, type PageHeaderProps } from "./PageHeader";
export { PointerMenu, type PointerMenuProps } from "./PointerMenu";
export { DownloadLine, PublicNote, PublicPage } from "./PublicPage";
export { CachedImage, type CachedImageProps, CachedMediaImage, type CachedMediaImageProps } from "./pictures";
export type { MenuCorner } from "./place-at-pointer";
export { usePlayerTop } from "./player-top";
export { RecordGuard } from "./RecordGuard";
export { Segments, type SegmentsProps } from "./Segments";
export { SettingsPage } from "./SettingsPage";
export { Sheet, SheetGrip, type SheetProps, useOwnClose } from "./Sheet";
export { SilentVideo, type SilentVideoProps } from "./SilentVideo";
export { SkeletonLoader } from "./SkeletonLoader";
export { Spinner } from "./Spinner";
export {
  SettingsCard,
  SettingsChoice,
  SettingsLabel,
  SettingsNote,
  SettingsRow,
  type SettingsRowProps,
  SettingsSwitch,
} from "./settings";
export { SETTLING_MS, useSettling } from "./settling";
export { recolorSkeleton, SKELETON_ANIMATION } from "./skeleton-animation";
export { copyStill } from "./still-copy";
export { useSwipeToClose } from "./swipe-to-close";
export { ToastHost } from "./ToastHost";
export { Tooltip } from "./Tooltip";
export { useIsHere } from "./useIsHere";
