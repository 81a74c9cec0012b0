// @ts-check
{
  /** @typedef {import("@/platform/host").PlayerWidgetState} State */

  const find = (/** @type {string} */ id) => /** @type {HTMLButtonElement} */ (document.getElementById(id));
  const toggle = find("toggle");

  for (const id of ["prev", "toggle", "next", "stop", "open", "close"]) {
    // The button's id is itself the command, so both must keep the same name.
    find(id).addEventListener("click", () => shellLink.say("player-widget-cmd", id));
  }

  shellLink.hear("state", (value) => {
    const { title, artist, playing, live, time, duration } = /** @type {State} */ (value);
    find("title").textContent = title;
    find("artist").textContent = artist;
    document.body.classList.toggle("playing", playing);
    // Both texts wait in the markup, already translated.
    toggle.title = (playing ? toggle.dataset.pause : toggle.dataset.play) ?? "";
    find("prev").disabled = find("next").disabled = live;
    // Without a known duration the bar stays empty; 30 of 60 seconds gives 50%, and a time past
    // the end stops at 100%.
    find("bar").style.width = `${duration > 0 ? Math.min(100, (100 * time) / duration) : 0}%`;
  });
}
