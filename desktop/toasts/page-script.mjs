// @ts-check
{
  const avatar = /** @type {HTMLElement} */ (document.getElementById("avatar"));

  document.getElementById("card")?.addEventListener("click", () => shellLink.say("toast-open"));
  document.getElementById("close")?.addEventListener("click", (event) => {
    event.stopPropagation();
    shellLink.say("toast-close");
  });

  // the initial stands until the picture has come: a toast lives too short to wait, and a broken one changes nothing
  window.addEventListener("load", () => {
    if (!avatar.dataset.picture) return;
    const picture = new Image();
    picture.onload = () => avatar.replaceChildren(picture);
    picture.src = avatar.dataset.picture;
  });
}
