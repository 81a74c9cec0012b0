import type { AppPlugin } from "@capacitor/app";
import type { BrowserPlugin } from "@capacitor/browser";
import type { FilesystemPlugin } from "@capacitor/filesystem";
import type { HapticsPlugin } from "@capacitor/haptics";
import type { KeyboardPlugin } from "@capacitor/keyboard";
import type { PreferencesPlugin } from "@capacitor/preferences";
import type { SharePlugin } from "@capacitor/share";
import type { StatusBarPlugin } from "@capacitor/status-bar";

export type HostPlatform = "ios" | "android" | "web";

interface Subscription {
  remove(): Promise<void> | void;
}

/** Device pixels. */
export interface InsetsReading {
  top: number;
  bottom: number;
  left: number;
  right: number;
  /** Height of the system's area under the web view. */
  below: number;
  /** Height of the keyboard; missing or negative when the host doesn't know it. */
  ime?: number;
  webHeight?: number;
}

export interface ShareInboxItem {
  path: string;
  name: string;
  type: string;
  /** Size of a large picture before the host made it smaller. */
  scaledFrom?: string;
}

export interface ShareInboxContent {
  items?: ShareInboxItem[];
  text?: string;
}

/** Push messages; a message's own fields are in `data`. */
interface PushMessaging {
  checkPermissions(): Promise<{ receive: string }>;
  requestPermissions(): Promise<{ receive: string }>;
  getToken(): Promise<{ token: string }>;
  addListener(event: "tokenReceived", listener: (event: { token: string }) => void): Promise<Subscription>;
  addListener(
    event: "notificationReceived" | "notificationActionPerformed",
    listener: (event: { notification?: { data?: unknown } }) => void,
  ): Promise<Subscription>;
  removeAllListeners(): Promise<void>;
}

/** What the phone shows of the player, outside the app. */
export interface MediaPlaybackUpdate {
  title: string;
  artist: string;
  playing: boolean;
  /** A live station is on. */
  live: boolean;
  hasPrev: boolean;
  hasNext: boolean;
  /** Seconds; 0 while unknown. */
  duration: number;
  /** Seconds. */
  position: number;
}

/** A sound file that the user picked, and that the phone keeps until it is uploaded. */
export interface NativePickedFile {
  path: string;
  name: string;
}

/** A sound file that the phone uploads, or has uploaded. */
export interface NativeUploadRecord {
  id: string;
  name?: string;
  /** As it was handed over with the job. */
  meta?: string;
  /** "done", "failed", or anything else while it waits or runs. */
  status?: string;
  /** Percent. */
  progress?: number;
  /** Why it failed: the server's status, none for the network, and its text. */
  http?: number;
  error?: string;
}

/** A client that the phone has downloaded; "builtin" names the one that came with the app. */
export interface PhoneBundle {
  id: string;
  /** As it was named when it was downloaded. */
  version: string;
  /** "error" and "deleted" ones can't be used any more. */
  status: string;
}

/** Where the phone draws a film of a call under the page, in the page's own pixels. */
export interface NativeVideoRect {
  x: number;
  y: number;
  w: number;
  h: number;
  /** Radius of its corners. */
  r?: number;
  /** Whose it is; a screen's is its owner's with "#screen" behind it. None for the own camera. */
  peerId?: string;
  /** The whole picture, with room beside it. */
  fit?: boolean;
  /** Above the other films. */
  over?: boolean;
}

export interface CallPluginEvents {
  sdp: { peerId: string; type: "offer" | "answer"; sdp: string };
  iceCandidate: { peerId: string; candidate: string; sdpMid?: string | null; sdpMLineIndex?: number | null };
  peerState: { peerId: string; state: RTCPeerConnectionState };
}

/** A call as the phone's own call screen knows it. */
export interface SystemCall {
  callId: string;
  chatId: string;
  fromUserId: string;
  fromUsername: string;
  fromUserAvatar?: string | null;
  callType?: string;
  /** "1" or true for a group's. */
  group?: string | boolean;
  chatName?: string;
}

export interface SystemCallEvents {
  voipToken: { token: string };
  callAnswered: SystemCall;
  callIncoming: SystemCall;
  callEnded: { callId: string };
  callMuted: { muted: boolean };
  callSpeaker: { enabled: boolean };
}

/** The phone host's plugins that the client calls: the standard ones, then the service's own. */
export interface PhonePlugins {
  App: AppPlugin;
  Browser: BrowserPlugin;
  Filesystem: FilesystemPlugin;
  Haptics: HapticsPlugin;
  Keyboard: KeyboardPlugin;
  Preferences: PreferencesPlugin;
  Share: SharePlugin;
  StatusBar: StatusBarPlugin;

  AppIcon: {
    getName(): Promise<{ value: string | null }>;
    reset(options: { suppressNotification: boolean }): Promise<void>;
  };
  /** Keeps the downloaded clients and loads the page from one of them. */
  CapacitorUpdater: {
    /** Confirms that this client works: otherwise the phone soon goes back to the one before. */
    notifyAppReady(): Promise<unknown>;
    current(): Promise<{ bundle: PhoneBundle }>;
    list(): Promise<{ bundles: PhoneBundle[] }>;
    download(options: { url: string; version: string; checksum: string }): Promise<PhoneBundle>;
    /** Both reload the page: no answer arrives. */
    set(options: { id: string }): Promise<unknown>;
    reset(): Promise<unknown>;
  };
  ChatNotifications: {
    list(): Promise<{ chatIds: string[] }>;
    dismiss(options: { chatIds: string[] }): Promise<void>;
  };
  FirebaseMessaging: PushMessaging;
  Geolocation: {
    checkPermissions(): Promise<{ location: string; coarseLocation?: string }>;
    requestPermissions(): Promise<{ location: string; coarseLocation?: string }>;
    getCurrentPosition(options: {
      enableHighAccuracy: boolean;
      timeout: number;
      maximumAge: number;
    }): Promise<{ coords: { latitude: number; longitude: number; accuracy?: number | null } }>;
  };
  Insets: {
    get(): Promise<InsetsReading>;
  };
  KeyboardSync: {
    addListener(event: "change", listener: (frame: unknown) => void): Promise<Subscription>;
    enable(): Promise<void>;
    setMode(options: { cut: boolean }): Promise<void>;
  };
  /** The system's note of what plays, and its buttons. */
  MediaPlayback: {
    addListener(
      event: "command",
      listener: (command: { cmd: string; position?: number }) => void,
    ): Promise<Subscription>;
    update(state: MediaPlaybackUpdate): Promise<void>;
    stop(): Promise<void>;
  };
  /** Picks music files and uploads them, also while the client is away. */
  MusicUpload: {
    addListener(
      event: "progress" | "done" | "failed" | "picking",
      listener: (job: Partial<NativeUploadRecord>) => void,
    ): Promise<Subscription>;
    pick(options: { folder: boolean }): Promise<{ files?: NativePickedFile[] }>;
    upload(job: {
      id: string;
      path: string;
      name: string;
      /** The first one that takes the file ends the job. */
      urls: string[];
      token: string;
      fields: Record<string, string>;
      meta: string;
    }): Promise<void>;
    list(): Promise<{ items?: NativeUploadRecord[] }>;
    forget(options: { ids: string[] }): Promise<void>;
  };
  /** The media of calls: microphone, camera, connections, films under the page. */
  NativeCall: {
    addListener<Event extends keyof CallPluginEvents>(
      event: Event,
      listener: (heard: CallPluginEvents[Event]) => void,
    ): Promise<Subscription>;
    start(options: {
      iceServers: readonly object[];
      mic: { noiseSuppression: boolean; echoCancellation: boolean; autoGainControl: boolean };
    }): Promise<void>;
    end(): Promise<void>;
    getFeatures(): Promise<{ screen?: boolean; screenAudio?: boolean }>;
    createPeer(options: {
      peerId: string;
      video: boolean;
      screen: boolean;
      screenAudio: boolean;
    }): Promise<void>;
    createOffer(options: { peerId: string }): Promise<void>;
    setRemoteDescription(options: {
      peerId: string;
      type: "offer" | "answer";
      sdp: string;
      video: boolean;
    }): Promise<void>;
    addCandidate(options: {
      peerId: string;
      candidate: string;
      sdpMid?: string;
      sdpMLineIndex: number;
    }): Promise<void>;
    closePeer(options: { peerId: string }): Promise<void>;
    setMuted(options: { muted: boolean }): Promise<void>;
    setPeerVolume(options: { peerId: string; volume: number }): Promise<void>;
    getAudioLevels(): Promise<{ peers?: Record<string, number>; local?: number }>;
    /** Fails with "denied" or "no_camera" in its message. */
    setVideo(options: { on: boolean }): Promise<{ on: boolean; front: boolean; canFlip: boolean }>;
    flipCamera(): Promise<{ front: boolean }>;
    setVideoLayout(options: {
      remotes: readonly NativeVideoRect[];
      local: NativeVideoRect | null;
    }): Promise<void>;
    openSettings(): Promise<void>;
  };
  NativeLang: { setLang(options: { lang: string }): Promise<void> };
  NativeSocket: {
    addListener(
      event: "open" | "message" | "error" | "close",
      listener: (event: { id: string; data?: string; message?: string }) => void,
    ): Promise<Subscription>;
    connect(options: { id: string; url: string; origin: string; userAgent: string }): Promise<void>;
    send(options: { id: string; data: string }): Promise<void>;
    close(options: { id: string }): Promise<void>;
  };
  PushSecret: { get(): Promise<{ secret?: string }> };
  RovHaptics: {
    tap(options: { heavy?: boolean }): Promise<void>;
    start(options: { intensity: number; sharpness: number }): Promise<{ value?: boolean }>;
    stop(): Promise<void>;
  };
  ScreenAwake: { keep(options: { on: boolean }): Promise<void> };
  ShareInbox: {
    take(): Promise<ShareInboxContent>;
    clear(): Promise<void>;
  };
  /** The phone's own call screen, and the sounds of push messages. */
  Voip: {
    addListener<Event extends keyof SystemCallEvents>(
      event: Event,
      listener: (heard: SystemCallEvents[Event]) => void,
    ): Promise<Subscription>;
    register(): Promise<void>;
    /** A call that was taken, or rang, while the client wasn't running. */
    getPendingAnswer(): Promise<{ call?: SystemCall | null; answered?: boolean }>;
    reportIncomingCall(call: SystemCall): Promise<void>;
    reportOutgoingCall(options: { callId: string; name: string }): Promise<void>;
    reportConnected(options: { callId: string }): Promise<void>;
    setSpeaker(options: { enabled: boolean; automatic: boolean }): Promise<{ enabled?: boolean }>;
    endCall(options: { callId: string }): Promise<void>;
    lazySounds(): Promise<{ lazy?: boolean; freedKB?: number }>;
    syncSounds(options: { sounds: Array<{ slug: string; name: string; url: string }> }): Promise<void>;
  };
  WebDiag: { take(): Promise<{ items?: unknown[] }> };
}

interface StandIn {
  name: "ios" | "android";
  plugins: Partial<PhonePlugins>;
}

/** A host that a test plays: set before the client loads, in the form the platform itself defines for it. */
const standIn = (globalThis as { CapacitorCustomPlatform?: StandIn }).CapacitorCustomPlatform;

/** What the apps write into the page before any script runs. */
const bridges = globalThis as {
  androidBridge?: object;
  webkit?: { messageHandlers?: { bridge?: object } };
};
let phone: typeof import("@capacitor/core") | undefined;

/** Starts the client: in browsers at once, in the apps with the platform's own part, which only they load. */
export function startOnHost(start: () => void): void {
  const load = async () => {
    phone = await import("@capacitor/core");
  };
  const isApp = bridges.androidBridge ?? bridges.webkit?.messageHandlers?.bridge;
  if (isApp) void load().then(start, start);
  else start();
}

export function hostPlatform(): HostPlatform {
  if (standIn) return standIn.name;
  const platform = phone?.Capacitor.getPlatform();
  return platform === "ios" || platform === "android" ? platform : "web";
}

export function isPhoneApp(): boolean {
  return hostPlatform() !== "web";
}

export function isIos(): boolean {
  return hostPlatform() === "ios";
}

export function isAndroid(): boolean {
  return hostPlatform() === "android";
}

const registered = new Map<keyof PhonePlugins, unknown>();

/** The plugin, or nothing outside the phone apps and in apps too old to have it. */
export function phonePlugin<K extends keyof PhonePlugins>(name: K): PhonePlugins[K] | undefined {
  if (standIn) return standIn.plugins[name];
  if (!phone?.Capacitor.isPluginAvailable(name)) return undefined;
  // registering a name twice warns on the console
  if (!registered.has(name)) registered.set(name, phone.registerPlugin(name));
  return registered.get(name) as PhonePlugins[K];
}

/** The address under which the page can load a file of the device. */
export function loadableFileUrl(path: string): string {
  return phone ? phone.Capacitor.convertFileSrc(path) : path;
}
