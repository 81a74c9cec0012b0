/**
 * The page of the sample bots' mini apps. It lies on the service's own address, so that it is a stranger to the client,
 * as bots' pages are. It shows all that a page can learn and has a button for all that it may ask.
 */
import type { Context } from "hono";
import type { Env, Service } from "./context";

/**
 * Sent to the browser as plain text inside the page. The outer template literal reads escapes
 * first, so the doubled backslashes in the alert reach the browser as "\n" in its string. The
 * address of ovk-webapp.js comes from the referrer's origin. With an empty referrer new URL("")
 * throws, home stays "" and data-home takes its place. Handlers are set before the element is
 * appended. All that uses OVK waits for onload, and a failed load leaves only a line in the list.
 * Each key of actions is the label of its button.
 */
const SCRIPT = `
const show = (id, value) => {
  document.getElementById(id).textContent = typeof value === "string" ? value : JSON.stringify(value, null, 2);
};
const note = (text) => {
  const line = document.createElement("li");
  line.textContent = text;
  document.getElementById("events").prepend(line);
};
let home = "";
try { home = new URL(document.referrer).origin; } catch {}
const script = document.createElement("script");
script.src = (home || document.body.dataset.home) + "/ovk-webapp.js";
script.onerror = () => note("ovk-webapp.js не загрузился");
script.onload = () => {
  const app = OVK.WebApp;
  const { MainButton, BackButton, HapticFeedback } = app;
  const { user } = app.initDataUnsafe;
  show("who", user ? "Привет, " + user.username + "!" : "Откройте эту страницу в OVK");
  show("data", { platform: app.platform, colorScheme: app.colorScheme, themeParams: app.themeParams, initDataUnsafe: app.initDataUnsafe });
  for (const name of ["mainButtonClicked", "backButtonClicked", "themeChanged", "popupClosed"]) {
    app.onEvent(name, (data) => note(name + (data ? " " + JSON.stringify(data) : "")));
  }
  MainButton.onClick(() => app.sendData("Пионы у калитки"));
  const actions = {
    "Кнопка внизу": () => MainButton.setText("Отправить боту").show(),
    "Убрать кнопку": () => MainButton.hide(),
    "Кнопка занята": () => (MainButton.isProgressVisible ? MainButton.hideProgress() : MainButton.showProgress()),
    "Кнопка «Назад»": () => (BackButton.isVisible ? BackButton.hide() : BackButton.show()),
    Сообщение: () => app.showAlert("Полито!\\nСледующий полив завтра.", () => note("прочитано")),
    Вопрос: () => app.showConfirm("Посадить пионы?", (isAgreed) => note(isAgreed ? "да" : "нет")),
    Толчок: () => HapticFeedback.impactOccurred("heavy"),
    Сигнал: () => HapticFeedback.notificationOccurred("warning"),
    Щелчок: () => HapticFeedback.selectionChanged(),
    "Открыть ссылку": () => app.openLink("https://example.org/"),
    "Во весь экран": () => document.documentElement.requestFullscreen(),
    "Чат с ботом": () => app.openBotChat(),
    Свернуть: () => app.minimize(),
    Закрыть: () => app.close(),
  };
  for (const [name, act] of Object.entries(actions)) {
    const button = document.createElement("button");
    button.textContent = name;
    button.onclick = act;
    document.getElementById("actions").append(button);
  }
  app.ready();
};
document.head.append(script);
`;

/**
 * The value of home goes into a double-quoted attribute as it is, so callers must escape it first.
 * The script stands after the elements because it runs as soon as it is parsed and may read
 * document.body.dataset at once. It is inserted raw: a closing script tag within SCRIPT would end
 * it early. Colours come from --ovk- variables, with the fallbacks drawn as long as those aren't
 * set. The event list is hidden until note() puts its first line there.
 */
const page = (home: string) => `<!doctype html>
<html lang="ru">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Садовник</title>
<style>
  body { margin: 0; padding: 24px 20px; font: 16px/1.45 system-ui, sans-serif;
    background: var(--ovk-bg-color, #fff); color: var(--ovk-text-color, #000); }
  main { max-width: 560px; margin: auto; }
  h1 { font-size: 26px; line-height: 1.2; margin: 0 0 4px; }
  p { margin: 0 0 20px; color: var(--ovk-hint-color, #888); }
  #actions { display: grid; grid-template-columns: repeat(auto-fill, minmax(150px, 1fr)); gap: 8px; }
  button, textarea { font: inherit; border: 0; border-radius: 12px; padding: 12px; }
  button { color: var(--ovk-button-text-color, #fff); background: var(--ovk-button-color, #2481cc); cursor: pointer; }
  textarea { box-sizing: border-box; width: 100%; margin: 16px 0 0; color: inherit;
    background: color-mix(in srgb, var(--ovk-text-color, #000) 8%, transparent); }
  pre, ul { padding: 12px; border-radius: 12px; overflow: auto; font-size: 13px; list-style: none;
    background: color-mix(in srgb, var(--ovk-text-color, #000) 5%, transparent); }
  ul:empty { display: none; }
</style>
<body data-home="${home}">
<main>
  <h1 id="who">Загружаю…</h1>
  <p>Что посадить, когда поливать и чем подкормить</p>
  <div id="actions"></div>
  <textarea rows="2" placeholder="Заметка" aria-label="Заметка"></textarea>
  <ul id="events" aria-label="События"></ul>
  <pre id="data"></pre>
</main>
<script>${SCRIPT}</script>
</body>
</html>
`;

/**
 * The ampersand must go first, or the entities made by the other two steps would be escaped again:
 * a"b becomes a&quot;b, but with the ampersand last it would end as a&amp;quot;b. Single quotes
 * stay as they are, so the result fits only attributes in double quotes.
 */
const quoted = (text: string) =>
  text.replaceAll("&", "&amp;").replaceAll('"', "&quot;").replaceAll("<", "&lt;");

/**
 * Built for each request from the current webHost. The browser undoes the escaping when it parses
 * the attribute, so dataset.home holds the address as it was set. The script adds "/ovk-webapp.js"
 * to it, so webHost needs no slash at its end.
 */
export const webappPage = (c: Context<Env>, { settings }: Service) => c.html(page(quoted(settings.webHost)));
