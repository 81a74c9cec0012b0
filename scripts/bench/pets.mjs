/** What pets cost that walk in the open chat. */
import { note, wait } from "./figures.mjs";
import { noteTasks } from "./tasks.mjs";
import { ask, openBrowser, refill, rowOf, startPage, watchTasks } from "./world.mjs";

/**
 * Serves as both the length of each wait and the divisor in measureShare, so changing it here
 * keeps the percentages right.
 */
const SECONDS = 30;

/** Bored ones walk most. */
const OWNERS = /** @type {const} */ ({ anna: "frog", lena: "kitty", timur: "bunny" });

export async function measurePets() {
  await refill("sample");
  /** @type {any[]} */
  const chats = await ask("anna", "/chats/");
  const group = chats.find(({ name }) => name?.startsWith("Дача"));
  for (const [login, species] of Object.entries(OWNERS)) {
    const { id } = await ask(login, "/profiles/current/");
    // The order matters: the pet is granted to the owner's profile first, then placed in the group
    // chat that Anna opens below.
    await ask(login, "/pets/grant/", { profile_id: id, species });
    await ask(login, "/pets/mine/", { chat_id: group.id }, "PATCH");
  }
  const page = await openBrowser("anna");
  await page.timeLoad(startPage, rowOf(group));
  await page.click(rowOf(group));
  // The first 8 seconds are left out so that loading, or the change made just before the call,
  // weighs less on the figure. ProcessTime is a running total in seconds, hence the difference:
  // 1.5 s used within 30 s gives 5 %.
  const measureShare = async () => {
    await wait(8000);
    const { ProcessTime: before = 0 } = await page.readMetrics();
    await wait(SECONDS * 1000);
    const { ProcessTime: after = 0 } = await page.readMetrics();
    return (100 * (after - before)) / SECONDS;
  };
  note("Three pets in a chat, share of a core", `${(await measureShare()).toFixed(1)} %`, "6 %");
  const tasks = await watchTasks(page, () => wait(SECONDS * 1000));
  noteTasks("Three pets in a chat, longest task", [tasks]);

  await page.setFocused(false);
  await page.openTab();
  const withPets = await measureShare();
  // Taking the pets out of the chat gives a baseline from the same page in the same state, so the
  // subtraction leaves what the pets add.
  for (const login of Object.keys(OWNERS)) await ask(login, "/pets/mine/", { chat_id: null }, "PATCH");
  // Two readings vary by themselves, so a difference below zero counts as none: 2.1 % with pets
  // and 2.3 % without gives 0.
  const added = Math.max(0, withPets - (await measureShare()));
  note("Three pets in a hidden window, share of a core", `${added.toFixed(1)} % more than without`, "0 %");
  await page.close();
}
