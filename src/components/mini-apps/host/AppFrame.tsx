import {
  type RefObject,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { Cleanup, listen } from "@/platform/cleanup";
import type { MiniAppSession } from "@/server/api/records";
import { guardFocus, rateLimit } from "./limits";
import {
  eventMessage,
  launchAddress,
  type MiniAppEvents,
  type MiniAppRequest,
  miniAppPlatform,
  miniAppThemeParams,
  readRequest,
} from "./protocol";

/** The page keeps its own origin: what it may do is said here, and nothing else. */
const SANDBOX =
  "allow-scripts allow-same-origin allow-forms allow-popups allow-popups-to-escape-sandbox allow-downloads allow-pointer-lock";
const FEATURES = "clipboard-write; autoplay; fullscreen; pointer-lock";

const MOST_REQUESTS = 1000;

export interface FrameControls {
  tell<K extends keyof MiniAppEvents>(event: K, data?: MiniAppEvents[K]): void;
  /** Takes the keyboard away from the page. */
  leaveFocus(): void;
}

interface AppFrameProps {
  session: MiniAppSession;
  origin: string;
  title: string;
  /** Something of the client waits in front of the page: the Tab key passes it over. */
  inert: boolean;
  controls: RefObject<FrameControls | null>;
  /** Whether the page is what people look at now. */
  mayHaveFocus: () => boolean;
  onRequest: (request: MiniAppRequest) => void;
  onLoad: () => void;
  /** The page floods the client with requests, or keeps taking the focus from it. */
  onMischief: () => void;
}

/** The bot's page. It is loaded anew when this is mounted anew, and never by anything else. */
export function AppFrame({ session, origin, title, inert, controls, ...props }: AppFrameProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const [address] = useState(() =>
    launchAddress(session.url, session.init_data, miniAppPlatform(), miniAppThemeParams()),
  );
  const tell: FrameControls["tell"] = (event, data) =>
    frame.current?.contentWindow?.postMessage(eventMessage(event, data), origin);
  useImperativeHandle(controls, () => ({ tell, leaveFocus: () => frame.current?.blur() }));

  const [isWithin] = useState(() => rateLimit(MOST_REQUESTS, 1000));
  const hear = useEffectEvent((event: MessageEvent) => {
    if (event.source !== frame.current?.contentWindow) return;
    if (!isWithin(Date.now())) return props.onMischief();
    if (event.origin !== origin) return; // the frame has gone on to another site
    const request = readRequest(event.data);
    if (request) props.onRequest(request);
  });
  const tellTheme = useEffectEvent(() => tell("themeChanged", miniAppThemeParams()));
  const mayHaveFocus = useEffectEvent(props.mayHaveFocus);
  const onMischief = useEffectEvent(props.onMischief);

  // a layout effect: a cached page sends its first message before other effects would listen
  useLayoutEffect(() => {
    const cleanup = new Cleanup();
    cleanup.add(listen<Window, MessageEvent>(window, "message", (event) => hear(event)));
    const theme = new MutationObserver(() => tellTheme());
    theme.observe(document.documentElement, { attributeFilter: ["class", "style", "data-theme"] });
    cleanup.add(() => theme.disconnect());
    cleanup.add(
      guardFocus(
        frame.current!,
        () => mayHaveFocus(),
        () => onMischief(),
      ),
    );
    return () => cleanup.run();
  }, []);

  return (
    <iframe
      ref={frame}
      src={address}
      title={title}
      inert={inert}
      sandbox={SANDBOX}
      allow={FEATURES}
      referrerPolicy="strict-origin"
      onLoad={props.onLoad}
      className="size-full border-0 bg-background"
    />
  );
}
