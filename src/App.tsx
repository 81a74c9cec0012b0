import { Fragment, useEffect, useRef, useState } from "react";
import { BrowserRouter, Navigate, Route, Routes, useLocation } from "react-router";
import { ProfileAppearance, ThemeEditor, ThemePage } from "@/components/account/appearance";
import { AuthPage } from "@/components/account/auth";
import { ProfileEmail } from "@/components/account/email";
import { ProfileSecretTransfer } from "@/components/account/key-transfer";
import { Onboarding } from "@/components/account/onboarding";
import { ProfilePrivacy, ProfileSavedAccess } from "@/components/account/privacy";
import {
  Profile,
  ProfileAura,
  ProfileBugReport,
  ProfileDeleteAccount,
  ProfileDevices,
  ProfileEdit,
  ProfileLanguage,
  SettingsFrame,
} from "@/components/account/profile";
import { ProfileMicrophone, ProfileNotifications } from "@/components/account/sound";
import { CallHost } from "@/components/calls/host";
import { ChatPage } from "@/components/chats/chat-page";
import { ProfileIdeas } from "@/components/community/ideas";
import { AdminMetrics } from "@/components/community/monitoring";
import { ProfileVibeHistory, ProfileVibeLevels } from "@/components/community/vibe";
import { FloatingVideoNoteHost } from "@/components/content/video-notes";
import { PublicChannel } from "@/components/feeds/public";
import { ToastHost } from "@/components/kit";
import { MiniApps } from "@/components/mini-apps/catalogue";
import { MiniAppHost } from "@/components/mini-apps/host";
import { Music } from "@/components/music/library";
import { MiniPlayerBar } from "@/components/music/mini-player";
import { SharedPlaylist } from "@/components/music/others-playlists";
import { PlaylistPickerHost } from "@/components/music/playlists";
import { AirLink } from "@/components/music/stations";
import { PublicProfile } from "@/components/people/card";
import { PetCatalog } from "@/components/pets/catalogue";
import {
  ActiveThemeSync,
  BackNavigationHandler,
  CallHostMount,
  fetchAhead,
  GlobalNavigationHandler,
  KeptDuringCalls,
  LeavingCover,
  NotFound,
  PushTapRouter,
  prefetchMainRoutes,
  RouteTransition,
  ShareTargetPicker,
  ThemeTryOnBanner,
  useKeptFocus,
} from "@/components/shell/frame";
import { LegalRoutePage } from "@/components/shell/legal";
import { TranslatorDialog } from "@/components/shell/translator";
import { ProfileActions } from "@/components/stickers/actions";
import { ProfileStickerPacks, StickerPackPage } from "@/components/stickers/packs";
import { ProfileQuickReaction } from "@/components/stickers/reactions";
import { ProfileSoundPacks, SoundPackNew, SoundPackPage } from "@/components/stickers/sounds";
import { startAfterPaint } from "@/platform/after-paint";
import { after } from "@/platform/cleanup";
import { on, raise } from "@/platform/events";
import { askGeoOnFirstLaunch } from "@/platform/geo";
import { phonePlugin } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { getNavAnimation } from "@/platform/motion";
import { hasAccessToken } from "@/server/http";
import { hearCalls } from "@/stores/calls";
import { startLiveData } from "@/stores/live";
import { setCarriers } from "@/stores/outgoing";
import { getActiveTheme } from "@/stores/theme";

setCarriers(() => import("./carriers"));

let hasTold = false;

/** Ends the boot splash and confirms a new client: once a page load, and only when the interface stands. */
function tellReady(): void {
  if (hasTold) return;
  hasTold = true;
  raise("velk:ready");
}

/** The first screen is there by then: the question for the location shouldn't be the first thing people see. */
const ASK_GEO_MS = 2500;

/** The page lies under the phone's status bar, whose signs must be readable on the theme. */
function dressStatusBar(): void {
  const bar = phonePlugin("StatusBar");
  const style = getActiveTheme().base === "light" ? "LIGHT" : "DARK";
  bar?.setOverlaysWebView({ overlay: true }).catch(() => {});
  // the plugin's own constants are these words
  bar?.setStyle({ style: style as never }).catch(() => {});
}

/** `data-nav` is written by themes too: the styles of moving screens read this one. */
function tellScreenStyles(): void {
  document.documentElement.dataset.screens = getNavAnimation();
}

export function App() {
  /** Rises with every change of language: what is drawn inside the router is then built anew. */
  const [revision, setRevision] = useState(0);
  useEffect(() => on("velk:lang", () => setRevision((count) => count + 1)), []);
  const routed = useRef<HTMLDivElement>(null);
  useKeptFocus(routed, revision);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another language has another title
  useEffect(() => {
    document.title = translate("OVK Мессенджер");
  }, [revision]);
  // not at once: React removes an interface whose first effects fail, and such a client must not be confirmed
  useEffect(() => after(0, tellReady), []);
  useEffect(() => after(ASK_GEO_MS, () => void askGeoOnFirstLaunch().catch(() => {})), []);
  useEffect(dressStatusBar, []);
  useEffect(() => {
    tellScreenStyles();
    return on("velk:navanim", tellScreenStyles);
  }, []);

  return (
    <>
      <ToastHost />
      <LeavingCover />
      {/* clipped, not hidden: a focused field scrolls hidden overflow too, and the whole client with it */}
      <div ref={routed} className="relative h-full overflow-clip bg-background">
        <BrowserRouter>
          <LiveData />
          <MiniAppHost />
          <Fragment key={`before ${revision}`}>
            <GlobalNavigationHandler />
            <BackNavigationHandler />
            <ShareTargetPicker />
            <ThemeTryOnBanner />
            <MiniPlayerBar />
            <PlaylistPickerHost />
            <FloatingVideoNoteHost />
          </Fragment>
          <KeptDuringCalls revision={revision}>
            <CallHostMount host={CallHost} />
          </KeptDuringCalls>
          <Fragment key={`after ${revision}`}>
            <TranslatorDialog />
            <ActiveThemeSync />
            <PushTapRouter />
            <Screens />
          </Fragment>
        </BrowserRouter>
      </div>
    </>
  );
}

/** Screens before the sign-in is complete: no live updates and no calls there. */
const BEFORE_ARRIVAL = ["/auth", "/onboarding"];

/** Whether somebody is signed in, and past the screens that lead there. */
export const hasArrived = (path: string): boolean => hasAccessToken() && !BEFORE_ARRIVAL.includes(path);

/** Where the bare address leads. */
export const firstScreen = (): string => (hasAccessToken() ? "/chat" : "/auth");

/** Live updates and calls of a signed-in user, on every screen; a change of language doesn't interrupt them. */
function LiveData() {
  const { pathname } = useLocation();
  const isOn = hasArrived(pathname);
  // after the first frame: nothing of this shows in it, and its requests would delay it
  useEffect(() => (isOn ? startAfterPaint(startLiveData) : undefined), [isOn]);
  useEffect(() => (isOn ? hearCalls() : undefined), [isOn]);
  return null;
}

/** What people open most, besides the chats, by the tab that leads there. */
const MAIN_SCREENS = { "/music": [Music], "/profile": [Profile, ProfileAppearance, ProfileNotifications] };

function Screens() {
  useEffect(fetchAhead, []);
  useEffect(() => prefetchMainRoutes(MAIN_SCREENS), []);
  return (
    <RouteTransition>
      <Routes>
        <Route path="/" element={<Navigate to={firstScreen()} replace />} />
        <Route path="/auth" element={<AuthPage welcome={Onboarding} />} />
        <Route path="/onboarding" element={<Onboarding />} />
        {/* one element at one place: the chat page stays mounted among these three */}
        <Route path="/chat" element={<ChatPage />} />
        <Route path="/saved" element={<ChatPage savedMode />} />
        <Route path="/wall" element={<ChatPage wallMode />} />
        <Route path="/music" element={<Music />} />
        <Route path="/pl/:token" element={<SharedPlaylist />} />
        <Route path="/air/:id" element={<AirLink />} />
        <Route element={<SettingsFrame />}>
          <Route path="/profile" element={<Profile />} />
          <Route path="/profile/edit" element={<ProfileEdit />} />
          <Route path="/profile/notifications" element={<ProfileNotifications />} />
          <Route path="/profile/privacy" element={<ProfilePrivacy />} />
          <Route path="/profile/saved-access" element={<ProfileSavedAccess />} />
          <Route path="/profile/appearance" element={<ProfileAppearance />} />
          <Route path="/profile/bugreport" element={<ProfileBugReport />} />
          <Route path="/profile/aura" element={<ProfileAura />} />
          <Route path="/profile/ideas" element={<ProfileIdeas />} />
          <Route path="/profile/vibe-levels" element={<ProfileVibeLevels />} />
          <Route path="/profile/actions" element={<ProfileActions />} />
          <Route path="/profile/reactions" element={<ProfileQuickReaction />} />
          <Route path="/profile/apps" element={<MiniApps />} />
          <Route path="/profile/soundpacks" element={<ProfileSoundPacks />} />
          <Route path="/profile/soundpacks/new" element={<SoundPackNew />} />
          <Route path="/profile/stickerpacks" element={<ProfileStickerPacks />} />
          <Route path="/profile/delete" element={<ProfileDeleteAccount />} />
          <Route path="/profile/email" element={<ProfileEmail />} />
          <Route path="/profile/secret-transfer" element={<ProfileSecretTransfer />} />
          <Route path="/profile/devices" element={<ProfileDevices />} />
          <Route path="/profile/pets" element={<PetCatalog />} />
          <Route path="/profile/language" element={<ProfileLanguage />} />
          <Route path="/profile/microphone" element={<ProfileMicrophone />} />
          <Route path="/profile/vibe" element={<ProfileVibeHistory />} />
          <Route path="/kt/:id" element={<ProfileSecretTransfer />} />
          <Route path="/profile/themes/:id" element={<ThemeEditor />} />
        </Route>
        <Route path="/monitoring" element={<AdminMetrics />} />
        <Route path="/t/:id" element={<ThemePage />} />
        <Route path="/terms" element={<LegalRoutePage kind="terms" />} />
        <Route path="/privacy" element={<LegalRoutePage kind="privacy" />} />
        <Route path="/sp/:id" element={<SoundPackPage />} />
        <Route path="/stp/:id" element={<StickerPackPage />} />
        <Route path="/u/:username" element={<PublicProfile />} />
        <Route path="/c/:handle" element={<PublicChannel />} />
        <Route path="*" element={<NotFound />} />
      </Routes>
    </RouteTransition>
  );
}
