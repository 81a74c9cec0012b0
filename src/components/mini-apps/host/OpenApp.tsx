/*
 * Runs one launch from the request for a session to the page in its frame, with the client's own
 * header, cover, popup and main button around it. Messages of the page come in through AppFrame,
 * go to the handler from `useAnswers`, and change the state held here; answers and clicks go back
 * through `controls`. Folding only hides the layer, so the page and all this state live on behind
 * the bubble. A new launch key mounts everything anew.
 */
import { FocusScope } from "radix-ui/internal";
import { useRef, useState } from "react";
import { Button, classes, Spinner } from "@/components/kit";
import { closeMiniApp, type MiniAppLaunch } from "@/components/mini-apps/opening";
import { translate, useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { useBackAction } from "@/platform/viewport";
import { AppFrame, type FrameControls } from "./AppFrame";
import { AppHeader } from "./AppHeader";
import { useAnswers } from "./answering";
import { usePageQuestion } from "./asking";
import { Bubble } from "./Bubble";
import { useCover } from "./covering";
import { useFolding } from "./folding";
import { MainButton } from "./MainButton";
import { PagePopup } from "./PagePopup";
import type { MainButtonState } from "./protocol";
import { useOpening } from "./session";

/**
 * Reached when the page sends more than 1000 messages within a second, or takes the focus a third
 * time within a second while it may not have it. It stands outside the component, so it uses
 * `translate` instead of the hook.
 */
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
  // Null while opening and after a failure; requests of the page are dropped as long as it is.
  const session = opening.state === "open" ? opening.session : null;
  // Until the session arrives, the header and the bubble make do with what the launch knows, which
  // includes no avatar.
  const bot = session?.bot ?? { id: launch.botId, username: launch.botName };
  const title = session?.title || launch.botName;

  // Counts reloads within one session. It is the frame's key, so a step from 0 to 1 throws the old
  // iframe away and mounts another.
  const [loads, setLoads] = useState(0);
  // The text changes with either counter, say from "0/0" to "0/1". That drops the timer of the old
  // frame, so its load can't uncover the new one too early.
  const { isCovered, cover, uncover, uncoverSoon } = useCover(`${attempt}/${loads}`);
  const [button, setButton] = useState<MainButtonState | null>(null);
  const [hasBack, setHasBack] = useState(false);
  const controls = useRef<FrameControls>(null);
  const layer = useRef<HTMLElement>(null);
  const firstButton = useRef<HTMLButtonElement>(null);
  const bubble = useRef<HTMLButtonElement>(null);
  const { popup, ask, answer: answerPopup } = usePageQuestion(controls);

  // The cover comes first, so that the empty new frame isn't seen.
  const reload = () => {
    cover();
    // An open session is kept and just its frame is replaced; in any other state the new attempt
    // number goes to `useOpening`.
    if (opening.state === "open") setLoads(loads + 1);
    else setAttempt(attempt + 1);
  };
  // The innermost thing goes first: a popup is answered with false, then a page that shows its own
  // way back is told of the click, and only then does the app close.
  const goBack = () => {
    if (popup) answerPopup(false);
    else if (hasBack) controls.current?.tell("backButtonClicked");
    else closeMiniApp();
  };
  // Off while folded, since the user then sees the client and not the app.
  useBackAction(!isFolded, goBack);
  useFolding(isFolded, { controls, firstButton, bubble });

  /** False while something of the client covers the app: a question, a menu, a call. */
  const isInFront = () => {
    // Hit-tests the middle of the window, at (400, 300) in one of 800 by 600, so whatever lies
    // over the app there is noticed without being known here.
    const top = document.elementFromPoint(window.innerWidth / 2, window.innerHeight / 2);
    // The popup needs its own check: it is drawn inside the layer, so `contains` would still be
    // true. A point that hits nothing gives null, which counts as not in front.
    return !isFolded && !popup && Boolean(layer.current?.contains(top));
  };
  // A new handler with each render, closed over the current session and popup; AppFrame calls the
  // latest one without listening anew.
  const answer = useAnswers({
    launch,
    session,
    isInFront,
    uncover,
    ask,
    showButton: setButton,
    showBack: setHasBack,
  });

  // The bubble is a sibling of the layer, not a child: the folded layer is inert and invisible,
  // and the bubble would be too.
  return (
    <>
      <FocusScope.Root
        asChild
        loop
        trapped={!isFolded}
        // closing a folded app must not move the focus: somebody may be typing elsewhere
        onUnmountAutoFocus={(event) => isFolded && event.preventDefault()}
      >
        <section
          ref={layer}
          role="dialog"
          aria-modal
          aria-label={title}
          inert={isFolded}
          // hidden but not removed: the frame would load anew
          className={classes(
            "fixed inset-0 z-app flex flex-col bg-background pt-(--call-h) outline-none",
            isFolded && "invisible",
          )}
        >
          <AppHeader
            key={String(isFolded)} // a new header closes its open menu when the page folds itself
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
                inert={popup !== null}
                controls={controls}
                mayHaveFocus={isInFront}
                onRequest={answer}
                onLoad={uncoverSoon}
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
      {isFolded && <Bubble bot={bot} name={title} button={bubble} />}
    </>
  );
}
