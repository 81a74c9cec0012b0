/** What people do with the one call, whichever engine has it. */
import { raise } from "@/platform/events";
import { desktopBridge } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { navigate } from "@/platform/links";
import { toast } from "@/platform/toast";
import { findChat, isGroup, peerOf, titleOf } from "@/stores/chats";
import { saveMicSettings } from "@/stores/recorder";
import { isAutotuneOn } from "../autotune";
import type { GroupCall } from "../group";
import { CallIsOver } from "../link/CallLink";
import type { CallService } from "../pair";
import { nativeCallBridge, voipBridge } from "../phone";
import type { CallSession } from "./CallSession";
import { callsState, isGroupCall, patchCalls, patchPair } from "./state";

/**
 * The actions below look this up when they run, so they reach whichever session is set at that
 * moment. While it is null, calls can't be started, taken or ended.
 */
let session: CallSession | null = null;
export const setSession = (next: CallSession | null): void => {
  session = next;
};
export const currentSession = (): CallSession | null => session;

const hasGroup = (): boolean => isGroupCall(callsState.get());
type Engine = CallSession["pair"] | CallSession["group"];

/** The engine that has the call. */
const engine = (): Engine | null => (hasGroup() ? session?.group : session?.pair) ?? null;
/** Only where the page itself carries calls. */
const pageEngine = (): CallService | GroupCall | null =>
  (hasGroup() ? session?.engines.page?.group : session?.engines.page?.pair) ?? null;

/** Starts a call from a chat; nothing while there is one. */
export async function beginCall(chatId: string): Promise<void> {
  const chat = findChat(chatId);
  // The session is asked, not the store: an engine that still waits for the microphone is idle by
  // its state, yet a second call mustn't start beside it.
  if (!session?.isFree() || !chat) return;
  const name = translate(titleOf(chat, session.userId));
  const peer = isGroup(chat) ? null : peerOf(chat, session.userId);
  if (!isGroup(chat) && !peer) return;
  raise("velk:call-taken");
  patchCalls({ chat: { id: chatId, name } });
  if (!peer) {
    await session.group.start(chatId);
    return;
  }
  const { id, username, avatar_url } = peer;
  patchPair({ peer: { id, name: username, avatarUrl: avatar_url } });
  // `isFree` is an arrow function bound to its session, so it works when taken out like this, and
  // it still asks the same session if another one is set during the wait below.
  const { pair, isFree } = session;
  await pair.startOutgoingCall(id, chatId);
  const callId = pair.getCurrentCallId();
  // By now the start may have failed or the call may be over. The peer is taken back only if the
  // session is free: a call that came in meanwhile has put its own peer there.
  if (callId && pair.getState() === "outgoing") void voipBridge.reportOutgoingCall(callId, username);
  else if (isFree()) patchPair({ peer: null });
}

/** People called in from outside the group don't have the call's chat. */
export const canOpenCallChat = (chatId: string): boolean => findChat(chatId) !== undefined;

export function openCallChat(chatId: string | undefined, title?: string): void {
  if (chatId && canOpenCallChat(chatId)) navigate("/chat", { state: { chatId, ...(title && { title }) } });
}

export async function acceptCall(): Promise<void> {
  // Read before accepting, because the engine may clear `incoming` while the call is being taken.
  const { pair, group } = callsState.get();
  raise("velk:call-taken");
  // A group may ring during a call of two. Its ring goes first here, and `acceptGroup` ends the
  // other call.
  if (group.state === "incoming") {
    // Awaited only after the chat is opened, so that the page changes at once and doesn't wait for
    // the engine.
    const accepting = session?.acceptGroup();
    openCallChat(group.incoming?.chatId);
    await accepting;
  } else if (pair.incoming) {
    const { callId, fromUserId, chatId, fromUsername } = pair.incoming;
    const accepting = session?.pair.acceptIncomingCall(callId, fromUserId);
    openCallChat(chatId, fromUsername);
    await accepting;
  }
}

export function rejectCall(): void {
  const { pair, group } = callsState.get();
  // With a group ringing over a running call of two, only the ring is declined; the call goes on.
  if (group.state === "incoming") session?.group.reject();
  else if (pair.incoming) session?.pair.rejectIncomingCall(pair.incoming.callId, pair.incoming.fromUserId);
}

export function hangUp(): void {
  if (hasGroup()) session?.group.leave();
  else session?.pair.endCall();
}

/**
 * The engine's answer is stored instead of a flipped flag, so the store follows what the engine
 * did. Without an engine it is false.
 */
export const toggleMute = (): void => patchCalls({ muted: engine()?.toggleMute() ?? false });
/** Only phones have two ways to be loud. */
export function toggleSpeaker(): void {
  const speaker = !callsState.get().speaker;
  patchCalls({ speaker });
  void voipBridge.setSpeaker(speaker);
}
export const foldCall = (minimized: boolean): void => patchCalls({ minimized });
export function setCallVolume(id: string, volume: number): void {
  callsState.set((state) => ({ ...state, volumes: { ...state.volumes, [id]: volume } }));
  // in browsers the page's own players read `volumes`
  const phone = session?.engines.phone;
  // There is no phone engine in browsers, so this does nothing there.
  (hasGroup() ? phone?.group : phone?.pair)?.devices.setPeerVolume(id, volume);
}

/** Where the phone draws the films of a call; a plugin that fails leaves the page as it is. */
export const layOutFilms = (...places: Parameters<typeof nativeCallBridge.setVideoLayout>): void =>
  void nativeCallBridge.setVideoLayout(...places).catch(() => {});

/**
 * Keys of the `busy` set. Switching the camera and flipping it share "camera", so neither can
 * start while the other runs.
 */
type Switch = "camera" | "screen" | "autotune";

/** Ignores a second press until the first is done, and errors of a call that has ended meanwhile. */
async function switching<Held>(
  name: Switch,
  held: Held | null,
  act: (held: Held) => Promise<void>,
  onError: (error: Error) => void | Promise<void>,
): Promise<void> {
  // Nothing is awaited between this check and `mark(true)`, so a quick second press already finds
  // the mark.
  if (!held || callsState.get().busy.has(name)) return;
  const mark = (isOn: boolean) =>
    callsState.set((state) => {
      // A copy, so that the set in the former state stays as it was and the marks of other
      // switches are kept.
      const busy = new Set(state.busy);
      if (isOn) busy.add(name);
      else busy.delete(name);
      return { ...state, busy };
    });
  mark(true);
  try {
    await act(held);
  } catch (error) {
    // `onError` is awaited too: the switch stays busy until the explanation is done.
    if (!(error instanceof CallIsOver)) await onError(error as Error);
  } finally {
    // Runs even if `onError` throws; otherwise the switch would stay blocked.
    mark(false);
  }
}

const CAMERA_TEXTS: Record<string, string> = {
  NotAllowedError: "Нет доступа к камере. Разрешите его в настройках браузера или системы и нажмите ещё раз",
  SecurityError: "Нет доступа к камере. Разрешите его в настройках браузера или системы и нажмите ещё раз",
  NotFoundError: "Камера не найдена",
};

function explainCamera({ name }: Error): void {
  // Only a refusal in the phone app gets the button that opens the settings. NotFoundError, for
  // example, takes its text from the table, and an unlisted name gets the general one.
  if (name !== "NotAllowedError" || !session?.engines.phone) {
    toast.error(translate(CAMERA_TEXTS[name] ?? "Не удалось включить камеру"));
    return;
  }
  toast.error(translate("Нет доступа к камере. Разрешите его в настройках телефона"), {
    action: {
      label: translate("Настройки"),
      onClick: () => void nativeCallBridge.openSettings().catch(() => {}),
    },
  });
}

/** Who looks at a film doesn't hold the phone to the ear: the sound goes to the loudspeaker. */
async function speakAloud(): Promise<void> {
  if (callsState.get().speaker) return;
  const answer = await voipBridge.setSpeaker(true, true);
  // Without an answer from the bridge the loudspeaker counts as on.
  patchCalls({ speaker: answer?.enabled ?? true });
}

export const toggleCamera = (): Promise<void> =>
  switching(
    "camera",
    engine(),
    async (held) => {
      // Asks the engine, not the store, what is on now.
      const isOn = !held.getMedia().localOn;
      await held.setVideo(isOn);
      // Switching the camera off leaves the loudspeaker as it is.
      if (isOn) await speakAloud();
    },
    explainCamera,
  );

export const flipCamera = (): Promise<void> =>
  switching(
    "camera",
    engine(),
    (held) => held.flipCamera(),
    () => void toast.error(translate("Не удалось переключить камеру")),
  );

/** On macOS the system may forbid the recording without a question that the page could see. */
async function explainScreenRefusal(): Promise<void> {
  const shell = desktopBridge();
  if (shell?.platform !== "darwin") return;
  const access = await shell.screenAccess?.().catch(() => undefined);
  // An unknown answer stays silent as well: only a clear refusal by the system is worth a hint.
  if (access !== "denied" && access !== "restricted") return;
  toast(
    translate(
      "Разрешите OVK запись экрана: Системные настройки → Конфиденциальность и безопасность → Запись экрана",
    ),
  );
}

/**
 * In phone apps `pageEngine` gives null, so `switching` returns at once and nothing happens.
 */
export const toggleScreen = (): Promise<void> =>
  switching(
    "screen",
    pageEngine(),
    (held) => held.setScreen(!held.getMedia().screenOn),
    ({ name }) => {
      // Browsers also report NotAllowedError when the user closes the screen picker, which isn't a
      // failure. So there is no error text here, only the macOS hint where it applies.
      if (name === "NotAllowedError" || name === "AbortError") return explainScreenRefusal();
      toast.error(translate("Не удалось показать экран"));
    },
  );

export const toggleAutotune = (): Promise<void> =>
  switching(
    "autotune",
    pageEngine(),
    async (held) => {
      // Read before the switch, and used again for the text, which is shown only once the engine
      // has succeeded.
      const isOn = !isAutotuneOn();
      await held.setAutotune(isOn);
      toast(translate(isOn ? "Автотюн включён — собеседники слышат эффект" : "Автотюн выключен"));
    },
    () => void toast.error(translate("Не удалось включить автотюн")),
  );

export async function setNoiseSuppression(noiseSuppression: boolean): Promise<void> {
  try {
    const pair = session?.engines.page?.pair;
    // During a group's call, in phone apps and without a session the choice is only saved.
    // Otherwise the pair engine gets it, even if no call is running.
    if (hasGroup() || !pair) saveMicSettings({ noiseSuppression });
    else await pair.setNoiseSuppression(noiseSuppression);
  } catch {
    toast.error(translate("Не удалось переключить шумоподавление"));
  }
}

/** More people into the running call: a call of two becomes a group's. */
export function addPeople(userIds: readonly string[]): void {
  if (!session || userIds.length === 0) return;
  if (hasGroup()) session.group.addParticipants(userIds);
  else session.pair.addParticipants(userIds);
}
