import { after, Cleanup } from "@/platform/cleanup";
import { type KeyboardEventDetail, on } from "@/platform/events";
import { hideKeyboard, isTouchFirst } from "@/platform/host";
import { createStore } from "@/platform/store";

/** Phone browsers don't announce their keyboard: after this long the panel stops waiting for it. */
const FALLBACK_MS = 900;
const DURATION_MS = 250;
const ONE_FRAME_MS = 16;
const REST_MS = 30;

interface Motion {
  from: number;
  to: number;
  duration: number;
  easing: string;
  delay: number;
}

/**
 * Opens and closes the panel with stickers. On a phone it and the keyboard take each other's place in one movement:
 * the panel goes as the keyboard comes.
 */
export class PanelMotion {
  readonly isOpen = createStore(false);
  #panel: HTMLElement | null = null;
  #panelTransition: "toKeyboard" | "toPanel" | null = null;
  #keyboard = 0;
  /** One timer: the fallback of a change that waits, or the end of one that runs. */
  #stopTimer = () => {};

  start = (): (() => void) => {
    const cleanup = new Cleanup();
    cleanup.add(on("velk:keyboard", this.#onKeyboard));
    cleanup.add(() => this.close());
    return () => cleanup.run();
  };

  /** The panel's element, for as long as it is there. */
  attach = (panel: HTMLElement | null): (() => void) => {
    this.#panel = panel;
    if (panel && this.#panelTransition === "toPanel")
      Object.assign(panel.style, { height: "0px", overflow: "hidden" });
    return () => {
      this.#panel = null;
    };
  };

  toggle(): void {
    if (this.isOpen.get()) this.close();
    else this.open();
  }

  open(): void {
    if (isTouchFirst()) {
      hideKeyboard();
      if (this.#keyboard > 0) {
        this.#wait("toPanel", () => this.#release());
      }
    }
    this.isOpen.set(true);
  }

  close = (): void => {
    this.#stopTimer();
    this.#panelTransition = null;
    this.isOpen.set(false);
  };

  /** The field was touched: the keyboard will come. */
  yieldToKeyboard = (): void => {
    if (!this.isOpen.get() || !isTouchFirst() || this.#panelTransition === "toKeyboard") return;
    this.#wait("toKeyboard", this.close);
  };

  #wait(what: "toKeyboard" | "toPanel", giveUp: () => void): void {
    this.#stopTimer();
    this.#panelTransition = what;
    this.#stopTimer = after(FALLBACK_MS, () => {
      this.#panelTransition = null;
      giveUp();
    });
  }

  #onKeyboard = ({ height, duration = DURATION_MS, ease = "ease-out", ts }: KeyboardEventDetail): void => {
    this.#keyboard = Math.max(0, height);
    const late = ts ? Math.min(Math.max(0, Date.now() - ts), Math.max(0, duration - ONE_FRAME_MS)) : 0;
    const motion = { duration, easing: ease, delay: -late };
    const isComing = this.#keyboard > 0;
    if (this.#panelTransition === "toKeyboard" && isComing) {
      this.#panelTransition = null;
      this.#animatePanelHeight({ ...motion, from: this.#panel?.offsetHeight ?? 0, to: 0 }, this.close);
    } else if (this.#panelTransition === "toPanel" && !isComing) {
      this.#panelTransition = null;
      this.#animatePanelHeight({ ...motion, from: 0, to: this.#panel?.scrollHeight ?? 0 });
    }
  };

  #animatePanelHeight({ from, to, duration, easing, delay }: Motion, done = () => {}): void {
    this.#stopTimer();
    const panel = this.#panel;
    if (!panel) {
      done();
      return;
    }
    Object.assign(panel.style, { overflow: "hidden", transition: "none", height: `${from}px` });
    void panel.offsetHeight; // the transition begins from here
    panel.style.transition = `height ${duration}ms ${easing} ${delay}ms`;
    panel.style.height = `${to}px`;
    this.#stopTimer = after(duration + Math.max(0, delay) + REST_MS, () => {
      if (this.#panel === panel) this.#release();
      done();
    });
  }

  /** As high as its content again. */
  #release(): void {
    if (this.#panel) Object.assign(this.#panel.style, { overflow: "", transition: "", height: "" });
  }
}
