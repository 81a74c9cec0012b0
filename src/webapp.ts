/**
 * The script that bots' pages include to talk with the client around them: it gives them `OVK.WebApp`. The build
 * serves it as "ovk-webapp.js". It runs in strangers' pages as an ordinary script: it can import nothing, may leave
 * nothing behind but its one name, and raises no error of its own.
 */
(function webApp() {
  // An import of a type leaves no trace in the script that runs, which can import nothing.
  type Theme = Partial<import("@/components/mini-apps/host/protocol").WebAppThemeParams>;
  type Handler = (data?: unknown) => void;
  interface Names {
    OVK?: { WebApp?: unknown };
  }

  const page = window as unknown as Names;
  // A page that includes the script twice keeps the first object with its handlers and button
  // state, and gets no second message listener.
  if (page.OVK?.WebApp) return;

  const MAX_POPUP_TEXT = 500;
  const FIRST_BUTTON_TEXT = "Продолжить";

  // a page with routes of its own keeps them in front: "#/shop?x=1&ovkWebAppData=…"
  const fragment = location.hash.slice(1);
  // In the example the match starts at the "&", which is cut off below before parsing. Without the
  // parameter this is -1 and the whole fragment is read.
  const launchStart = fragment.search(/(^|[&?])ovkWebAppData=/);
  const launch = new URLSearchParams(
    launchStart < 0 ? fragment : fragment.slice(launchStart).replace(/^[&?]/, ""),
  );

  // Missing, empty and broken JSON all give null, so a bad launch address raises nothing in the
  // page.
  const parse = (json: string | null): unknown => {
    try {
      return JSON.parse(json || "null");
    } catch {
      return null;
    }
  };
  /** Missing and empty values are an empty text, also 0 and false where the client reads them so. */
  const textOf = (value: unknown): string => (value ? String(value) : "");
  // Unlike `textOf` it keeps 0 and false: `sendData(0)` sends "0".
  const anyTextOf = (value: unknown): string => (value === null || value === undefined ? "" : String(value));

  const initData = launch.get("ovkWebAppData") || "";
  const unsafe: Record<string, unknown> = {};
  const signed = new URLSearchParams(initData);
  // A repeated key is visited once and has its first value. "user" is unpacked from JSON,
  // "auth_date" becomes a number, the rest stay texts.
  for (const key of new Set(signed.keys())) {
    const value = signed.get(key);
    unsafe[key] = key === "user" ? parse(value) : key === "auth_date" ? Number(value) : value;
  }

  // In a page of its own `window.parent` is the window itself. `send` then does nothing, and the
  // methods can still be called.
  const isInside = Boolean(window.parent) && window.parent !== window && initData !== "";
  const send = (method: string, params: object = {}): void => {
    // the client has several addresses, and nothing here is secret from whoever shows the page
    if (isInside) window.parent.postMessage({ ovk: "webapp", method, params }, "*");
  };

  // A field such as `button_color` becomes `--ovk-button-color` on the root element.
  const paint = (theme: Theme): void => {
    for (const [field, value] of Object.entries(theme)) {
      document.documentElement.style.setProperty(`--ovk-${field.replace(/_/g, "-")}`, String(value));
    }
  };
  const given = parse(launch.get("ovkWebAppThemeParams"));
  const theme: Theme = given !== null && typeof given === "object" ? given : {};
  paint(theme);

  const handlers = new Map<string, Handler[]>();
  const onEvent = (event: string, handler: Handler): void => {
    // Makes a new array, as `offEvent` does, so a handler may add or remove others while the list
    // is being walked. A handler added twice is called twice, and one `offEvent` removes both.
    handlers.set(event, [...(handlers.get(event) || []), handler]);
  };
  const offEvent = (event: string, handler: Handler): void => {
    handlers.set(
      event,
      (handlers.get(event) || []).filter((other) => other !== handler),
    );
  };

  // Numbers the popups from 1; the client's "popupClosed" brings the number back, which finds the
  // callback in `answers`.
  let popups = 0;
  const answers = new Map<unknown, (result: boolean) => void>();
  const showPopup = (kind: string, message: unknown, answer?: (result: boolean) => void): void => {
    popups += 1;
    if (answer) answers.set(popups, answer);
    send("showPopup", { id: popups, kind, message: anyTextOf(message).slice(0, MAX_POPUP_TEXT) });
  };

  // Holds the button's state as the page reads it. The setters go through `change`, which also
  // tells the client; writing a field directly sends nothing until the next `change`. Each method
  // returns the button, so calls can be chained.
  const MainButton = {
    text: FIRST_BUTTON_TEXT,
    color: theme.button_color || "",
    textColor: theme.button_text_color || "",
    isVisible: false,
    isActive: true,
    isProgressVisible: false,
    setText: (text?: unknown) => change({ text: textOf(text) }),
    // Null and undefined leave a field as it stands, while false and an empty text count as given:
    // `{ is_active: false }` disables the button and keeps its text.
    setParams(params?: Record<string, unknown> | null) {
      const { text, color, text_color, is_visible, is_active } = params || {};
      const isGiven = (value: unknown) => value !== null && value !== undefined;
      return change({
        ...(isGiven(text) && { text: textOf(text) }),
        ...(isGiven(color) && { color: color as string }),
        ...(isGiven(text_color) && { textColor: text_color as string }),
        ...(isGiven(is_visible) && { isVisible: Boolean(is_visible) }),
        ...(isGiven(is_active) && { isActive: Boolean(is_active) }),
      });
    },
    show: () => change({ isVisible: true }),
    hide: () => change({ isVisible: false }),
    enable: () => change({ isActive: true }),
    disable: () => change({ isActive: false }),
    showProgress: () => change({ isProgressVisible: true }),
    hideProgress: () => change({ isProgressVisible: false }),
    onClick(handler: Handler) {
      onEvent("mainButtonClicked", handler);
      return MainButton;
    },
    offClick(handler: Handler) {
      offEvent("mainButtonClicked", handler);
      return MainButton;
    },
  };
  type ButtonFields = Partial<
    Pick<typeof MainButton, "text" | "color" | "textColor" | "isVisible" | "isActive" | "isProgressVisible">
  >;
  // Sends the full state each time and not just the changed fields, so one message is enough to
  // draw the button.
  function change(fields: ButtonFields): typeof MainButton {
    Object.assign(MainButton, fields);
    send("setMainButton", {
      text: MainButton.text,
      visible: MainButton.isVisible,
      active: MainButton.isActive,
      progress: MainButton.isProgressVisible,
      color: MainButton.color,
      text_color: MainButton.textColor,
    });
    return MainButton;
  }

  const BackButton = {
    isVisible: false,
    show: () => showBack(true),
    hide: () => showBack(false),
    onClick(handler: Handler) {
      onEvent("backButtonClicked", handler);
      return BackButton;
    },
    offClick(handler: Handler) {
      offEvent("backButtonClicked", handler);
      return BackButton;
    },
  };
  function showBack(visible: boolean): typeof BackButton {
    BackButton.isVisible = visible;
    send("setBackButton", { visible });
    return BackButton;
  }

  const HapticFeedback = {
    impactOccurred: (style?: string) => feel({ type: "impact", style: style || "medium" }),
    notificationOccurred: (type?: string) => feel({ type: "notification", style: type || "success" }),
    selectionChanged: () => feel({ type: "selection" }),
  };
  function feel(params: object): typeof HapticFeedback {
    send("haptic", params);
    return HapticFeedback;
  }

  // What the page gets as `OVK.WebApp`. A new theme replaces `themeParams` and `colorScheme` here,
  // so pages have to read them from this object again instead of keeping the first values.
  const WebApp = {
    version: "1.0",
    platform: launch.get("ovkWebAppPlatform") || "unknown",
    initData,
    initDataUnsafe: unsafe,
    themeParams: theme,
    colorScheme: theme.color_scheme || "light",
    isExpanded: true,
    MainButton,
    BackButton,
    HapticFeedback,
    ready: () => send("ready"),
    expand: () => send("expand"),
    close: () => send("close"),
    sendData: (data?: unknown) => send("sendData", { data: anyTextOf(data) }),
    openLink: (url?: unknown) => send("openLink", { url: anyTextOf(url) }),
    minimize: () => send("minimize"),
    openBotChat: () => send("openBotChat"),
    // The wrapper keeps the popup's result from the callback, which `showConfirm` passes on.
    // Without a callback nothing is stored in `answers`.
    showAlert: (message?: unknown, callback?: () => void) =>
      showPopup("alert", message, callback && (() => callback())),
    showConfirm: (message?: unknown, callback?: (isAgreed: boolean) => void) =>
      showPopup("confirm", message, callback),
    onEvent,
    offEvent,
  };

  // Takes only messages of the surrounding window that carry the "webapp" mark and an event. The
  // object's own state is updated first, then a popup's callback is called, and the handlers of
  // the event come last.
  window.addEventListener("message", ({ source, data }: MessageEvent) => {
    if (source !== window.parent || !data || data.ovk !== "webapp" || !data.event) return;
    // Done before the handlers run, so that one for "themeChanged" already reads the new theme. A
    // theme without `color_scheme` keeps the former one, and style variables that it doesn't name
    // stay set.
    if (data.event === "themeChanged" && data.data) {
      const next: Theme = data.data;
      WebApp.themeParams = next;
      WebApp.colorScheme = next.color_scheme || WebApp.colorScheme;
      paint(next);
    }
    const tell = (handler: Handler, value: unknown) => {
      try {
        handler(value);
      } catch (error) {
        // one broken handler stops no other, and the page's own error reports still hear of it
        setTimeout(() => {
          throw error;
        });
      }
    };
    if (data.event === "popupClosed" && data.data) {
      const answer = answers.get(data.data.id);
      // Forgotten before it is called, so a second message for the same popup finds no callback.
      answers.delete(data.data.id);
      if (answer) tell(answer as Handler, data.data.result);
    }
    for (const handler of handlers.get(data.event) || []) tell(handler, data.data);
  });

  // Keeps whatever else the page already has under this name.
  page.OVK = page.OVK || {};
  page.OVK.WebApp = WebApp;
})();
