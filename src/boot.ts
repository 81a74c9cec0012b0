/**
 * The boot splash: covers the page inside the apps until the client is ready. The build writes this file into the
 * page itself, so that it runs before anything is loaded: it can import nothing.
 */
(function bootSplash() {
  interface Theme {
    base?: string;
    colors?: { background?: string; foreground?: string; primary?: string };
  }
  interface Phone {
    isNativePlatform?(): boolean;
    Plugins?: { Haptics?: { impact(options: { style: string }): Promise<void> } };
  }
  interface Shape {
    ty?: string;
    it?: Shape[];
    c?: unknown;
  }
  interface Animation {
    layers: Array<{ nm?: string; shapes?: Shape[] }>;
    markers?: Array<{ tm: number; cm: string }>;
  }
  interface RunningAnimation {
    addEventListener(type: string, listener: (event: { currentTime: number }) => void): void;
    destroy(): void;
  }
  const host = window as unknown as {
    /** What `ground.ts` has painted the page for. */
    velkGround?: Theme;
    Capacitor?: Phone;
    lottie: { loadAnimation(options: object): RunningAnimation };
  };

  /** A ready client waits this long for the logo to have been seen. */
  const MIN_SHOWN_MS = 900;
  /** The fade of 280 ms has ended by then. */
  const REMOVE_AFTER_MS = 320;
  const MAX_ANIMATION_MS = 7000;
  const MAX_SHOWN_MS = 10_000;

  const root = document.documentElement;
  const splash = document.getElementById("boot-splash") as HTMLElement;
  const stage = document.getElementById("boot-anim") as HTMLElement;

  // Reading localStorage can itself throw where storage is blocked. Null then counts as "not set",
  // so the animation plays.
  const read = (key: string): string | null => {
    try {
      return localStorage.getItem(key);
    } catch {
      return null;
    }
  };
  const whenReady = (act: () => void) => window.addEventListener("velk:ready", act, { once: true });

  const theme = host.velkGround;
  // A theme already set on the page wins over the system's preference. One without a `base` counts
  // as light.
  const isDark = theme ? theme.base === "dark" : matchMedia("(prefers-color-scheme: dark)").matches;
  const background = theme?.colors?.background ?? (isDark ? "#222B27" : "#F4F8F1");
  const uncover = () => root.style.removeProperty("background-color");

  const isInApp =
    host.Capacitor?.isNativePlatform?.() ||
    location.protocol === "capacitor:" ||
    navigator.userAgent.includes("OVKDesktop") ||
    (location.hostname === "localhost" && /Android/i.test(navigator.userAgent));

  if (!isInApp) {
    splash.remove();
    return;
  }

  root.style.backgroundColor = background;
  splash.style.background = background;
  splash.style.display = "grid";
  const shownAt = Date.now();
  let hasEnded = false;
  let isReady = false;
  let isGone = false;
  let running: RunningAnimation | undefined;

  // Both leaveWhenDue and the ten-second timer can call this, so `isGone` lets only the first call
  // through. The animation is destroyed after the fade, or the logo would vanish while the splash
  // is still visible.
  const leave = () => {
    if (isGone) return;
    isGone = true;
    uncover();
    splash.style.opacity = "0";
    setTimeout(() => {
      splash.remove();
      running?.destroy();
    }, REMOVE_AFTER_MS);
  };
  const leaveWhenDue = () => {
    if (isGone || !isReady) return;
    // A client ready 300 ms after the splash appeared waits 600 ms more and asks again. One ready
    // after 1200 ms gets -300 and leaves at once, even in the middle of the animation.
    const wait = MIN_SHOWN_MS - (Date.now() - shownAt);
    if (wait > 0 && !hasEnded) setTimeout(leaveWhenDue, wait);
    else leave();
  };
  const end = () => {
    hasEnded = true;
    leaveWhenDue();
  };
  whenReady(() => {
    isReady = true;
    leaveWhenDue();
  });
  setTimeout(end, MAX_ANIMATION_MS);
  // The last resort: a client that never reports itself ready is uncovered anyway.
  setTimeout(leave, MAX_SHOWN_MS);

  // Fills may be nested, so this walks down through `it` and overwrites the colour of `fl` shapes
  // in place. The colour has to be written as #RRGGBB: "#C7F964" gives 199, 249 and 100, which
  // become about 0.78, 0.98 and 0.39, with an opacity of 1 added.
  const paint = (shapes: Shape[] = [], color: string) => {
    const channels = [1, 3, 5].map((at) => Number.parseInt(color.slice(at, at + 2), 16) / 255);
    for (const shape of shapes) {
      if (shape.ty === "fl") shape.c = { a: 0, k: [...channels, 1] };
      paint(shape.it, color);
    }
  };

  const loadPlayer = () =>
    new Promise((resolve, reject) => {
      const script = document.createElement("script");
      script.src = "/splash-player.js";
      script.onload = resolve;
      script.onerror = reject;
      document.head.append(script);
    });

  const play = async () => {
    const [animation] = await Promise.all([
      fetch("/splash.json").then((reply) => reply.json() as Promise<Animation>),
      loadPlayer(),
    ]);
    // The splash may have left during the download, and an animation started now would play in an
    // element that is going or gone.
    if (isGone) return;
    if (isDark) {
      for (const { nm = "", shapes } of animation.layers) {
        if (nm.startsWith("letter ")) paint(shapes, theme?.colors?.foreground ?? "#FFFFFF");
        if (nm === "dot") paint(shapes, theme?.colors?.primary ?? "#C7F964");
      }
    }
    const taps = (animation.markers ?? []).filter(({ cm }) => cm.startsWith("haptic:"));
    running = host.lottie.loadAnimation({
      container: stage,
      renderer: "svg",
      loop: false,
      autoplay: true,
      animationData: animation,
    });
    // Starting below zero lets a marker at frame 0 fire. A marker counts as reached anywhere
    // between the last position seen and this one: with 10 seen and 12.4 now, one at 12 fires, and
    // the next frame skips it.
    let seen = -1;
    running.addEventListener("enterFrame", ({ currentTime }) => {
      for (const { tm, cm } of taps) {
        if (tm <= seen || tm > currentTime) continue;
        const style = cm === "haptic:medium" ? "MEDIUM" : "LIGHT";
        host.Capacitor?.Plugins?.Haptics?.impact({ style })?.catch(() => {});
      }
      seen = currentTime;
    });
    running.addEventListener("complete", end);
    running.addEventListener("data_failed", end);
  };

  // With no animation to show, end() lifts the 900 ms minimum, and the splash leaves as soon as
  // the client is ready. A failed download or player ends the same way.
  if (read("velk:boot-anim") === "0" || read("velk:motion") === "off") end();
  else play().catch(end);
})();
