import { FocusScope } from "radix-ui/internal";
import { useEffect, useRef, useState } from "react";
import { Button, classes, Spinner } from "@/components/kit";
import { closeMiniApp, type MiniAppLaunch, minimizeMiniApp } from "@/components/mini-apps/opening";
import { after } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { hapticFeedback, openExternalLink } from "@/platform/host";
import { translate, useT } from "@/platform/i18n";
import { markBusy } from "@/platform/log";
import { toast } from "@/platform/toast";
import { backActions, useBackAction } from "@/platform/viewport";
import { AppFrame, type FrameControls } from "./AppFrame";
import { AppHeader } from "./AppHeader";
import { Bubble } from "./Bubble";
import { linkRule } from "./limits";
import { MainButton } from "./MainButton";
import { PagePopup } from "./PagePopup";
import type { MainButtonState, MiniAppPopup, MiniAppRequest } from "./protocol";
import { openBotChat, sendData } from "./requests";
import { useOpening } from "./session";

/** A page that doesn't say when it is ready is shown this long after it has loaded. */
const UNCOVER_MS = 600;

const leaveFullScreen = () => {
  if (document.fullscreenElement) void document.exitFullscreen().catch(() => {});
};

function closeForMischief(): void {
  closeMiniApp();
  toast.error(translate("Мини-приложение закрыто: оно мешало работе"));
}

/** One launch: covers the client, or lies folded behind its bubble with the page running on. */
export function OpenApp({ launch }: { launch: MiniAppLaunch }) {
  const t = useT();
  const isFolded = Boolean(launch.minimized);
  const [attempt, setAttempt] = useState(0);
  const opening = useOpening(launch, attempt);
  const session = opening.state === "open" ? opening.session : null;
  const bot = session?.bot ?? { id: launch.botId, username: launch.botName };
  const title = session?.title || launch.botName;

  const [loads, setLoads] = useState(0);
  const [isCovered, setCovered] = useState(true);
  const [button, setButton] = useState<MainButtonState | null>(null);
  const [hasBack, setHasBack] = useState(false);
  const [popup, setPopup] = useState<MiniAppPopup | null>(null);
  const controls = useRef<FrameControls>(null);
  const firstButton = useRef<HTMLButtonElement>(null);
  const [mayOpenLink] = useState(linkRule);

  const uncovering = useRef<(() => void) | undefined>(undefined);
  const reload = () => {
    uncovering.current?.();
    setCovered(true);
    if (opening.state === "failed") setAttempt(attempt + 1);
    else setLoads(loads + 1);
  };
  const onLoad = () => {
    // each page that the frame moves to loads, too: the first one counts
    uncovering.current ??= after(UNCOVER_MS, () => setCovered(false));
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: each frame has a time of its own
  useEffect(
    () => () => {
      uncovering.current?.();
      uncovering.current = undefined;
    },
    [loads, attempt],
  );

  const answerPopup = (result: boolean) => {
    if (popup) controls.current?.tell("popupClosed", { id: popup.id, result });
    setPopup(null);
    firstButton.current?.focus({ preventScroll: true });
  };
  const goBack = () => {
    if (popup) answerPopup(false);
    else if (hasBack) controls.current?.tell("backButtonClicked");
    else closeMiniApp();
  };
  useBackAction(!isFolded, goBack);

  useEffect(() => {
    if (isFolded) {
      leaveFullScreen();
      controls.current?.leaveFocus();
      return;
    }
    firstButton.current?.focus({ preventScroll: true });
    // an update would reload the client under somebody's hands; in the bubble it could wait for weeks
    markBusy("mini-app", true);
    return () => markBusy("mini-app", false);
  }, [isFolded]);

  // a ring under a full-screen page would never be seen
  useEffect(() => on("velk:call-begins", leaveFullScreen), []);

  /** What was opened over the app stands above it among the things that "back" closes. */
  const layersBelow = useRef(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it comes to the front each time
  useEffect(() => {
    layersBelow.current = backActions.get().length;
  }, [isFolded]);
  const isInFront = () => !isFolded && !popup && backActions.get().length <= layersBelow.current;

  const answer = (request: MiniAppRequest) => {
    if (!session) return;
    switch (request.method) {
      case "ready":
        return setCovered(false);
      case "expand":
        return; // it fills the client already
      case "close":
        return closeMiniApp();
      case "setMainButton":
        return setButton(request.button);
      case "setBackButton":
        return setHasBack(request.visible);
      case "openLink": {
        const isWeb = /^https?:\/\//i.test(request.url);
        const hasTapped = navigator.userActivation?.isActive ?? true;
        if (isWeb && mayOpenLink(hasTapped, Date.now())) openExternalLink(request.url);
        return;
      }
      case "haptic":
        return hapticFeedback(request.type, request.style);
      case "showPopup":
        leaveFullScreen(); // a question under a full-screen page would never be seen
        return setPopup(request.popup);
      case "minimize":
        return minimizeMiniApp();
      case "openBotChat":
        return void openBotChat(launch.key, session);
      case "sendData":
        return void sendData(launch.key, session, request.data);
    }
  };

  return (
    <>
      <FocusScope.Root asChild loop trapped={!isFolded}>
        <section
          role="dialog"
          aria-modal
          aria-label={title}
          inert={isFolded}
          // not taken away: a frame that leaves the page begins anew
          className={classes(
            "clear-of-bars fixed inset-0 z-app flex flex-col bg-background outline-none",
            isFolded && "invisible",
          )}
        >
          <AppHeader
            title={title}
            bot={bot}
            session={session}
            firstButton={firstButton}
            onBack={hasBack ? () => controls.current?.tell("backButtonClicked") : undefined}
            onReload={reload}
          />
          <div className="relative min-h-0 flex-1">
            {opening.state === "failed" && (
              <div
                role="alert"
                className="grid h-full place-content-center justify-items-center gap-4 p-6 text-center"
              >
                <p className="max-w-80 text-body text-balance">{opening.text}</p>
                <Button variant="secondary" onClick={closeMiniApp}>
                  {t("Закрыть")}
                </Button>
              </div>
            )}
            {opening.state === "open" && (
              <AppFrame
                key={loads}
                session={opening.session}
                origin={opening.origin}
                title={title}
                controls={controls}
                mayHaveFocus={isInFront}
                onRequest={answer}
                onLoad={onLoad}
                onMischief={closeForMischief}
              />
            )}
            {isCovered && opening.state !== "failed" && (
              <div className="absolute inset-0 z-10 grid place-items-center bg-background">
                <Spinner />
              </div>
            )}
            {popup && <PagePopup key={popup.id} popup={popup} title={title} onAnswer={answerPopup} />}
          </div>
          {button?.visible && (
            <MainButton button={button} onPress={() => controls.current?.tell("mainButtonClicked")} />
          )}
        </section>
      </FocusScope.Root>
      {isFolded && <Bubble bot={bot} name={title} />}
    </>
  );
}
