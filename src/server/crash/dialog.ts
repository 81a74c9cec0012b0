import "./dialog.css";
import { after, Cleanup, listen } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { appLog } from "@/platform/log";
import { addBackAction } from "@/platform/viewport";
import { type BugReportOptions, submitBugReport } from "./report";

const THANKS_MS = 1200;
/** Events that an open dialog or menu of the page would take for a click outside itself, and close. */
const KEPT_FROM_PAGE = [
  "pointerdown",
  "mousedown",
  "touchstart",
  "touchmove",
  "wheel",
  "click",
  "focusin",
  "focusout",
  "keydown",
  "keyup",
];

let isOpen = false;

/** An element with plain text or further elements in it: nothing here is ever read as markup. */
function make<K extends keyof HTMLElementTagNameMap>(
  tag: K,
  className: string,
  ...content: Array<string | Node>
): HTMLElementTagNameMap[K] {
  const element = document.createElement(tag);
  element.className = className;
  element.append(...content);
  return element;
}

function isDark(): boolean {
  return (
    document.documentElement.dataset.base === "dark" || matchMedia("(prefers-color-scheme: dark)").matches
  );
}

/**
 * Asks what happened and sends the log. Built by hand and outside the interface's tree, so that it works when the
 * interface doesn't; as the browser's own modal dialog it also lies above every dialog of the page.
 */
export function openBugReportDialog(options: BugReportOptions = {}): void {
  if (isOpen) return;
  isOpen = true;
  const cleanup = new Cleanup();

  const title = make("h2", "bug-report-title", options.title ?? translate("Отправить лог разработчику"));
  const hint = make(
    "p",
    "bug-report-hint",
    options.hint ??
      translate("Уйдёт журнал приложения за эту сессию. Опишите, что случилось (можно пропустить)."),
  );
  const field = make("textarea", "bug-report-field");
  field.placeholder = translate("Что случилось?");
  field.setAttribute("aria-label", field.placeholder);
  field.rows = 4;
  const cancel = make("button", "bug-report-button", options.cancel ?? translate("Отмена"));
  const send = make("button", "bug-report-button bug-report-send", translate("Отправить"));
  const status = make("p", "bug-report-status");
  status.setAttribute("role", "status");
  const box = make(
    "div",
    "bug-report-box",
    title,
    hint,
    field,
    make("div", "bug-report-buttons", cancel, send),
    status,
  );
  const dialog = make("dialog", `bug-report${isDark() ? " bug-report-dark" : ""}`, box);
  dialog.dataset.keepPanel = "";
  title.id = "bug-report-title";
  dialog.setAttribute("aria-labelledby", title.id);

  const close = () => {
    isOpen = false;
    cleanup.run();
  };
  let isSending = false;
  const submit = async () => {
    if (isSending) return;
    isSending = true;
    send.disabled = true;
    status.textContent = translate("Отправляю…");
    try {
      await submitBugReport(field.value, options);
      status.textContent = translate("Спасибо, репорт ушёл");
      appLog.info("bugreport: отправлен хоткеем");
      cleanup.add(after(THANKS_MS, close));
    } catch (error) {
      isSending = false;
      send.disabled = false;
      status.textContent = (error instanceof Error && error.message) || translate("Не удалось отправить");
    }
  };

  const onKey = (event: KeyboardEvent) => {
    if (event.isComposing) return;
    const isSend = event.key === "Enter" && (event.ctrlKey || event.metaKey);
    if (event.key !== "Escape" && !isSend) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (isSend) void submit();
    else close();
  };
  cleanup.add(listen(window, "keydown", onKey, { capture: true }));
  // a focus trap of the page would see the focus leave, and select the text of the field that it left
  const hideLeaving = (event: FocusEvent) => {
    if (dialog.contains(event.relatedTarget as Node | null)) event.stopPropagation();
  };
  cleanup.add(listen(document.documentElement, "focusout", hideLeaving));
  for (const type of KEPT_FROM_PAGE) listen(dialog, type, (event) => event.stopPropagation());
  listen(cancel, "click", close);
  listen(send, "click", () => void submit());
  // selecting text and letting the button go outside ends in a click there too: that must not close the dialog
  let isPressedOutside = false;
  listen(dialog, "pointerdown", ({ target }) => {
    isPressedOutside = target === dialog;
  });
  listen(dialog, "click", ({ target }) => isPressedOutside && target === dialog && close());
  // the system's own ways to close a dialog
  listen(dialog, "cancel", (event) => {
    event.preventDefault();
    close();
  });

  cleanup.add(() => {
    dialog.close(); // gives the focus back to where it was
    dialog.remove();
  });
  // else a phone's back would leave the page under it, and what was written with it
  cleanup.add(addBackAction(close));
  document.body.append(dialog);
  dialog.showModal();
  field.focus();
}
