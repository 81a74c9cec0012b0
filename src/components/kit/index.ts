/** What every screen is made of. */
export { AppLogo } from "./AppLogo";
export { Avatar } from "./Avatar";
export { AvatarFallback, AvatarImage, AvatarRoot } from "./AvatarParts";
export { useAutoGrowTextarea } from "./auto-grow";
export { AVATAR_COLORS, AVATAR_SHAPES, DefaultAvatarShape } from "./avatar-shapes";
export { Button, buttonLook, IconButton } from "./Button";
export { useBusy } from "./busy";
export { CachedImage } from "./CachedImage";
export { CachedMediaImage } from "./CachedMediaImage";
export { Card, CardContent, CardDescription, CardFooter, CardHeader, CardTitle } from "./Card";
export { CheckBox } from "./CheckBox";
export { classes } from "./classes";
export { askConfirm } from "./confirm";
export { Dialog, DialogContent, DialogDescription, DialogFooter, DialogHeader, DialogTitle } from "./Dialog";
export { FullScreenLayer } from "./FullScreenLayer";
export { Input, Label, Select, Slider, Switch, TextArea } from "./fields";
export { focusSheet } from "./focus-sheet";
export { useGlassHeaderHeight } from "./glass-header";
export { HeaderButton, HeaderIconButton } from "./HeaderButton";
export { APP_ICONS, ICON_TRANSFORMS, type IconName } from "./icons";
export { LiftedLayer, readScreenRoom, type ScreenRoom } from "./LiftedLayer";
export { growing, LiftedCopy, rising, travelMs } from "./LiftedParts";
export { LoopVideo } from "./LoopVideo";
export { type LazyScreen, lazyScreen } from "./lazy-screen";
export { APP_LOGO_URL } from "./logo";
export { MaskIcon } from "./MaskIcon";
export { Menu, MenuContent, MenuItem } from "./Menu";
export type { LongPressMenuItem } from "./MenuPanel";
export { MissingPart } from "./MissingPart";
export { Badge, Chip } from "./marks";
export { animatedFallbackUrl, isAnimatedMedia, videoFromPoster } from "./media";
export { useNextButton } from "./next-button";
export { useOwnTaps } from "./own-taps";
export { BackButton, PageHeader, type PageHeaderProps } from "./PageHeader";
export { PointerMenu } from "./PointerMenu";
export { DownloadLine, PublicNote, PublicPage } from "./PublicPage";
export type { MenuCorner } from "./place-at-pointer";
export { usePlayerTop } from "./player-top";
export { RecordGuard } from "./RecordGuard";
export { asTextColor } from "./readable";
export { SearchField } from "./SearchField";
export { Segments } from "./Segments";
export { SettingsPage } from "./SettingsPage";
export { Sheet, SheetGrip, type SheetProps, useOwnClose } from "./Sheet";
export { SilentVideo } from "./SilentVideo";
export { SkeletonLoader } from "./SkeletonLoader";
export { Spinner } from "./Spinner";
export {
  SettingsCard,
  SettingsChoice,
  SettingsLabel,
  SettingsNote,
  SettingsRow,
  SettingsSwitch,
} from "./settings";
export { restAtFirst, restButtons, SETTLING_MS, useSettling } from "./settling";
export { recolorSkeleton } from "./skeleton-animation";
export { copyStill } from "./still-copy";
export { useSwipeToClose } from "./swipe-to-close";
export { ToastHost } from "./ToastHost";
export { useIsHere } from "./useIsHere";
export { useIsNear } from "./useIsNear";
export { WayDown } from "./WayDown";
