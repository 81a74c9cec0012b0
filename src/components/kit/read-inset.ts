/** How much of the window the phone's own bars take: "--sat" at the top, "--sab" at the bottom. */
export function readInset(name: string): number {
  // the property may hold an env(): only an element can tell what that is
  const probe = document.createElement("div");
  probe.style.cssText = `position:fixed;visibility:hidden;height:var(${name},0px)`;
  document.body.append(probe);
  const height = probe.offsetHeight;
  probe.remove();
  return height;
}
