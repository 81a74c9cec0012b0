/**
 * The page's ground in the user's theme from the first frame: white would flash in a dark one. The build writes this
 * file into the page's head, above the style sheet: scripts below that wait for it, and the browser may paint the sheet's
 * own light colours before they run. It can import nothing.
 */
(function paintGround() {
  const page = window as unknown as { velkGround?: object };
  const { style } = document.documentElement;
  try {
    const theme = JSON.parse(localStorage.getItem("velk-theme-def") ?? "null");
    const chosenId = localStorage.getItem("velk-theme");
    // two tabs may have stored the colours of another theme: the client will show the chosen one
    if (!theme || (chosenId && theme.id !== chosenId)) return;
    page.velkGround = theme;
    style.backgroundColor = theme.colors?.background ?? "";
    window.addEventListener("velk:ready", () => style.removeProperty("background-color"), { once: true });
  } catch {
    // the client paints the page when it starts
  }
})();
