/*
 * Runs copying and saving against a real browser's focus, clipboard and links. The clipboard API
 * is made to refuse, so each copy goes through the hidden text field, and clicks on links are
 * recorded instead of starting downloads. Which way a file is saved shows in the recorded link or
 * in the call to a fake desktop shell.
 */
import { afterEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { toasts } from "@/platform/toast";
import { copyText, saveFileToDevice } from ".";

afterEach(() => {
  // Takes back the spies only; a stubbed global stays until unstubAllGlobals, which the shell test
  // calls itself.
  vi.restoreAllMocks();
  document.body.replaceChildren();
});

/** What a "copy" command finds selected. */
function watchCopies(): string[] {
  const copies: string[] = [];
  // The event's target tells what was selected: the helper field is a textarea, so its value is
  // the copied text.
  document.addEventListener(
    "copy",
    ({ target }) => copies.push(target instanceof HTMLTextAreaElement ? target.value : "something else"),
    { once: true },
  );
  return copies;
}

it("copies where the clipboard refuses, even out of a dialog that holds the focus", async () => {
  vi.spyOn(navigator.clipboard, "writeText").mockRejectedValue(new Error("not allowed"));
  document.body.innerHTML = `<div role="dialog"><button type="button">Копировать</button></div>`;
  const dialog = document.body.firstElementChild!;
  const button = dialog.querySelector("button")!;
  // Behaves like a modal dialog: focus that lands outside goes back to the button. The field keeps
  // the focus only because it is inserted right after the button, inside the dialog.
  const holdFocus = ({ target }: FocusEvent) => {
    if (!dialog.contains(target as Node)) button.focus();
  };
  document.addEventListener("focusin", holdFocus);
  const copies = watchCopies();
  // The click doesn't wait for its handler, so this promise carries the outcome of the copy out of
  // it.
  const copied = new Promise((resolve, reject) => {
    button.onclick = () => copyText("перевод").then(resolve, reject);
  });
  await userEvent.click(button);
  await copied;
  document.removeEventListener("focusin", holdFocus);
  expect([copies, document.activeElement, document.querySelector("textarea")]).toEqual([
    ["перевод"],
    button,
    null,
  ]);
});

it("admits that nothing was copied when the field can't hold the focus", async () => {
  vi.spyOn(navigator.clipboard, "writeText").mockRejectedValue(new Error("not allowed"));
  // The field loses the focus as soon as it gets it, so the check of activeElement fails before
  // the copy command is tried.
  const steal = ({ target }: FocusEvent) => (target as HTMLElement).blur();
  document.addEventListener("focusin", steal);
  await expect(copyText("перевод")).rejects.toThrow("copy failed");
  document.removeEventListener("focusin", steal);
});

/** What the page has the browser download: the kind of address, the name, and where it opens. */
function watchDownloads() {
  const links: Array<[string, string, string]> = [];
  vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(function (this: HTMLAnchorElement) {
    // Only the scheme is kept, since the rest of a blob address differs from run to run.
    links.push([this.href.split(":")[0]!, this.download, this.target]);
  });
  return links;
}

it("downloads under the given name, in a new tab where the page can't read the file", async () => {
  const links = watchDownloads();
  // The first reply is read into a blob; the 403 counts as a failure, and the original address is
  // opened instead.
  const replies = [new Response("text"), new Response("", { status: 403 })];
  vi.spyOn(window, "fetch").mockImplementation(async () => replies.shift()!);
  await saveFileToDevice("https://media.invalid/a.txt?key=1", "a.txt");
  await saveFileToDevice("https://media.invalid/b.txt?key=1", "b.txt");
  expect(links).toEqual([
    ["blob", "a.txt", ""],
    ["https", "b.txt", "_blank"],
  ]);
  expect(toasts.get()).toEqual([]);
});

it("gives the desktop shell names that lead nowhere else, and keeps what only the page can read", async () => {
  const links = watchDownloads();
  const saveFile = vi.fn(async () => ({ success: true }));
  vi.stubGlobal("desktopBridge", { saveFile });
  // Each slash becomes "_" while the dots stay, so "../../a.txt" is one plain name.
  await saveFileToDevice("https://media.invalid/a.txt", "../../a.txt");
  await saveFileToDevice(URL.createObjectURL(new Blob(["secret"])), "b.txt");
  vi.unstubAllGlobals();
  expect(saveFile).toHaveBeenCalledExactlyOnceWith("https://media.invalid/a.txt", ".._.._a.txt");
  expect(links).toEqual([["blob", "b.txt", ""]]);
});
