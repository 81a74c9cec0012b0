/** What pages may do without a question, and sharing a screen: the client lets the user choose, the shell answers. */
import { messageOf } from "@/platform/errors";
import type { ScreenPickOptions, ScreenSource } from "@/platform/host";
import type { CaptureChoice, ShellHost } from "../host";
import type { Shell } from "../shell";

const THUMBNAIL = { width: 400, height: 250 };
/** macOS 13: earlier ones give no program the computer's sound. */
const FIRST_DARWIN_WITH_SOUND = 22;

/** Bots' mini apps in the client's frames rely on these, too. */
const GRANTED = [
  "media",
  "notifications",
  "clipboard-read",
  "clipboard-sanitized-write",
  "geolocation",
  "pointerLock",
  "fullscreen",
];
/** Calls share the screen and keep it on. */
const GRANTED_TO_CLIENT = ["display-capture", "screen-wake-lock"];
/** A client from the sources speaks to the service on this machine; browsers have had two names for that. */
const GRANTED_IN_DEVELOPMENT = ["loopback-network", "local-network-access"];

const canShareSound = ({ platform, kernel }: ShellHost): boolean =>
  platform !== "darwin" || Number.parseInt(kernel, 10) >= FIRST_DARWIN_WITH_SOUND;

interface Request {
  wantsSound: boolean;
  /** Null refuses. */
  answer: (choice: CaptureChoice | null) => void;
  /** Ids of what the user may choose from; none yet while the system is being asked. */
  offered?: Set<string>;
}

export function allowMediaPermissions(host: ShellHost): void {
  const toClient = [...GRANTED_TO_CLIENT, ...(host.isPackaged ? [] : GRANTED_IN_DEVELOPMENT)];
  host.setPermissions(
    (permission, isClient) => GRANTED.includes(permission) || (isClient && toClient.includes(permission)),
  );
}

export function setupScreenShare(shell: Shell): void {
  const { host, logLine } = shell;
  let waiting: Request | null = null;

  const answerScreen = (request: Request, choice: CaptureChoice | null) => {
    if (waiting === request) waiting = null;
    try {
      request.answer(choice);
    } catch (error) {
      logLine("screen answer failed", messageOf(error));
    }
  };

  const offer = async (request: Request) => {
    try {
      const sources = await host.listScreens(THUMBNAIL);
      // a newer request has ended this one: its list is on its way
      if (waiting !== request) return;
      request.offered = new Set(sources.map(({ id }) => id));
      const list: ScreenSource[] = sources.map((source) => ({
        ...source,
        screen: source.id.startsWith("screen:"),
      }));
      const options: ScreenPickOptions = { audio: request.wantsSound && canShareSound(host) };
      if (!shell.mainWindow()) return answerScreen(request, null);
      shell.tellClient("screen-pick", list, options);
    } catch (error) {
      if (waiting !== request) return;
      logLine("screen sources failed", messageOf(error));
      answerScreen(request, null);
    }
  };

  host.onCapture(({ wantsSound }, reply) => {
    if (waiting) answerScreen(waiting, null);
    waiting = { wantsSound, answer: reply };
    void offer(waiting);
  });
  shell.hear("screen-picked", "main", (_window, id, withSound) => {
    // or it answers the picker of a request that a newer one has ended
    if (!waiting?.offered) return;
    const isOffered = typeof id === "string" && waiting.offered.has(id);
    const hasSound = withSound === true && waiting.wantsSound && canShareSound(host);
    answerScreen(waiting, isOffered ? { sourceId: id, withSound: hasSound } : null);
  });
  shell.answer("screen-access", "main", () => (host.platform === "darwin" ? host.screenAccess() : "granted"));
  shell.hear("open-screen-settings", "main", () => {
    if (host.platform === "darwin") host.openScreenSettings();
  });
}
