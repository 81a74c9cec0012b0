/** Settings pages once their code is there, and a colour that somebody drags. */
import { median, ms, note, wait } from "./figures.mjs";
import { noteTasks } from "./tasks.mjs";
import { client, openBrowser, watchTasks } from "./world.mjs";

const ROUNDS = 3;
const OPENINGS = 5;
const STEPS = 120;

/** Each with its title. */
const PAGES = {
  "/profile": "Настройки",
  "/profile/edit": "Редактировать",
  "/profile/language": "Язык",
  "/profile/aura": "Аура",
  "/profile/bugreport": "Сообщить о проблеме",
  "/profile/devices": "Устройства",
  "/profile/delete": "Удалить аккаунт",
  "/profile/appearance": "Внешний вид",
  "/profile/themes/new": "Новая тема",
  "/profile/privacy": "Конфиденциальность",
  "/profile/saved-access": "Кто видит сохранёнки",
  "/profile/email": "Почта",
  "/profile/reactions": "Быстрая реакция",
  "/profile/stickerpacks": "Стикерпаки",
};

/** Goes to a page as a tap on its row would, and gives the time until its title is painted. */
const timeOpening = async (/** @type {string} */ path, /** @type {string} */ title) => {
  const begin = performance.now();
  window.dispatchEvent(new CustomEvent("velk:navigate", { detail: path }));
  return (await window.probe.whenSeen("h1", title)) - begin;
};

/** Moves the colour of the first field as the system's chooser does. */
const dragColor = async (/** @type {number} */ steps) => {
  const field = document.querySelector("input[type=color]");
  const { set } = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value");
  for (let step = 0; step < steps; step++) {
    set.call(field, `#${(0xf0f8f0 - step * 0x010201).toString(16)}`);
    field.dispatchEvent(new Event("input", { bubbles: true }));
    await new Promise((resolve) => setTimeout(resolve, 16));
  }
};

export async function measureSettings() {
  const page = await openBrowser("anna");
  await page.timeLoad(`${client.origin}/profile/appearance`, "h1");
  await wait(3000);
  /** @type {Record<string, number[]>} */
  const times = {};
  for (let round = 0; round <= OPENINGS; round++) {
    for (const [path, title] of Object.entries(PAGES)) {
      const time = await page.run(timeOpening, path, title);
      if (round > 0) times[title] = [...(times[title] ?? []), time]; // the first brings the code
      await wait(600);
    }
  }
  const medians = Object.entries(times).map(([title, list]) => /** @type {const} */ ([title, median(list)]));
  const [slowest, time] = medians.sort(([, one], [, other]) => other - one)[0];
  note(`Opening a settings page again, the slowest (${slowest})`, ms(time), "40 ms");

  await page.run(timeOpening, "/profile/themes/new", PAGES["/profile/themes/new"]);
  await wait(1000);
  const drags = [];
  for (let round = 0; round < ROUNDS; round++) {
    drags.push(await watchTasks(page, () => page.run(dragColor, STEPS)));
  }
  noteTasks("A colour dragged in the theme editor, longest task", drags);
  await page.close();
}
