/*
 * Turns each parsed request of the page into one action of the client. What changes the screen
 * goes to the callbacks of OpenApp, what concerns the whole app to the opening module, and links
 * and haptics to the platform. Nothing is returned to the page from here.
 */
import { useState } from "react";
import { closeMiniApp, type MiniAppLaunch, minimizeMiniApp } from "@/components/mini-apps/opening";
import { hapticFeedback, openExternalLink } from "@/platform/host";
import type { MiniAppSession } from "@/server/api/records";
import { linkRule } from "./limits";
import type { MainButtonState, MiniAppPopup, MiniAppRequest } from "./protocol";
import { openBotChat, sendData } from "./requests";

interface Surroundings {
  launch: MiniAppLaunch;
  session: MiniAppSession | null;
  /** Nothing of the client lies over the app. */
  isInFront: () => boolean;
  uncover: () => void;
  ask: (popup: MiniAppPopup) => void;
  showButton: (button: MainButtonState) => void;
  showBack: (isVisible: boolean) => void;
}

/** Does what the page asks for. */
export function useAnswers({ launch, session, isInFront, ...screen }: Surroundings) {
  // Kept in state because the handler below is made anew with each render, and a fresh rule would
  // forget that the link without a tap is already spent.
  const [mayOpenLink] = useState(linkRule);
  return (request: MiniAppRequest) => {
    if (!session) return;
    switch (request.method) {
      case "ready":
        return screen.uncover();
      case "expand":
        return; // it fills the client already
      case "close":
        return closeMiniApp();
      case "setMainButton":
        return screen.showButton(request.button);
      case "setBackButton":
        return screen.showBack(request.visible);
      case "openLink": {
        const isWeb = /^https?:\/\//i.test(request.url);
        // only a tap on the app itself allows the page to open a link
        const hasTapped = isInFront() && (navigator.userActivation?.isActive ?? true);
        // The scheme is tested first, so a refused "mailto:" link doesn't use up the allowance.
        // Without taps, a link at 0 ms opens and one at 5000 ms doesn't; a tap frees the next, but
        // never within a second of the last.
        if (isWeb && mayOpenLink(hasTapped, Date.now())) openExternalLink(request.url);
        return;
      }
      case "haptic":
        return hapticFeedback(request.type, request.style);
      case "showPopup":
        return screen.ask(request.popup);
      case "minimize":
        return minimizeMiniApp();
      case "openBotChat":
        return void openBotChat(launch.key, session);
      case "sendData":
        return void sendData(launch.key, session, request.data);
    }
  };
}
