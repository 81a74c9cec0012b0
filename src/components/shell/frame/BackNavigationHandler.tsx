import { useEffect, useEffectEvent } from "react";
import { useLocation, useNavigate } from "react-router";
import { Cleanup, listen } from "@/platform/cleanup";
import { raise } from "@/platform/events";
import { listenToPhone, phonePlugin } from "@/platform/host";
import {
  backPreCheck,
  historyIndex,
  isPhoneBackOwned,
  startHistoryIndex,
  stepBack,
} from "@/platform/viewport";
import { hasAccessToken } from "@/server/api";
import { useBrowserBack } from "./browser-back";

/** From these screens nothing inside the client lies behind. */
const ROOT_ROUTES = new Set(["/", "/chat", "/auth", "/onboarding"]);

const isField = (element: Element | null): element is HTMLElement =>
  element instanceof HTMLElement && (element.matches("input, textarea, select") || element.isContentEditable);

function blurFocused(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}

let isSynthetic = false;

/** What closes on Escape closes on a back button too; false when nothing did. */
function closeOnEscape(): boolean {
  const pressed = new KeyboardEvent("keydown", {
    key: "Escape",
    code: "Escape",
    bubbles: true,
    cancelable: true,
  });
  isSynthetic = true;
  const isFree = (document.activeElement ?? document.body).dispatchEvent(pressed);
  isSynthetic = false;
  if (isFree) blurFocused();
  return !isFree;
}

/** Closes what was opened last; false when nothing is open. */
const closeOpened = (): boolean => backPreCheck() || !raise("velk:back");

/**
 * One back action for the Escape key, the phone's back button and that of a phone's browser: closes one thing, else
 * goes one screen back.
 */
export function BackNavigationHandler() {
  const navigate = useNavigate();
  const { pathname } = useLocation();
  const firstIndex = startHistoryIndex();

  /** False when there is nothing to go back from. */
  const goBack = (): boolean => {
    if (closeOpened()) return true;
    if (ROOT_ROUTES.has(pathname)) return false;
    if (historyIndex() > firstIndex) stepBack();
    else if (hasAccessToken()) void navigate("/chat", { replace: true });
    else return false;
    return true;
  };
  useBrowserBack({ close: () => closeOnEscape() || closeOpened(), leave: goBack });

  const onBack = useEffectEvent(goBack);
  useEffect(() => {
    const cleanup = new Cleanup();
    let decision: ReturnType<typeof setTimeout> | undefined;
    cleanup.add(() => clearTimeout(decision));

    const onKey = (event: KeyboardEvent) => {
      if (isSynthetic || event.key !== "Escape" || event.isComposing || event.repeat) return;
      // decided a turn later: what closes on Escape cancels the event, perhaps in a listener after this one
      decision = setTimeout(() => {
        if (event.defaultPrevented) return;
        // the first press leaves a field, the second goes back
        if (isField(document.activeElement)) blurFocused();
        else onBack();
      });
    };
    const onBackButton = () => {
      if (isPhoneBackOwned()) {
        backPreCheck();
        return;
      }
      if (closeOnEscape()) return;
      if (!onBack()) void phonePlugin("App")?.minimizeApp();
    };

    cleanup.add(listen(window, "keydown", onKey));
    cleanup.add(listenToPhone(phonePlugin("App")?.addListener("backButton", onBackButton)));
    return () => cleanup.run();
  }, []);

  return null;
}
