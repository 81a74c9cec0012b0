/**
 * `npm run bench`: how the built client feels with 1,000 chats, one of them with 10,000 messages. Prints one table,
 * each measured value beside its limit. A measurement, no test: nothing fails by the clock.
 * "npm run bench -- start hidden" measures only these.
 */
import { measureHeldMessages, measureText } from "./bench/alone.mjs";
import { measureCalls } from "./bench/calls.mjs";
import { measureArrivals, measureOpening, measureRedraws } from "./bench/conversation.mjs";
import { measureFeeds } from "./bench/feeds.mjs";
import { printTable } from "./bench/figures.mjs";
import { measureHidden } from "./bench/hidden.mjs";
import { measureMiniApps } from "./bench/mini-apps.mjs";
import { measureMusic, measureStation } from "./bench/music.mjs";
import { measurePets } from "./bench/pets.mjs";
import { measurePictures } from "./bench/pictures.mjs";
import { measureSettings } from "./bench/settings.mjs";
import { measureStart } from "./bench/start.mjs";
import { measureStickers } from "./bench/stickers.mjs";
import { measureSwitches } from "./bench/switches.mjs";
import { measureDrawnRows, measureTasks } from "./bench/tasks.mjs";
import { measureTyping } from "./bench/typing.mjs";
import { closeWorld } from "./bench/world.mjs";

/** Measurements that write to many chats come last: they change the list's order and leave unread messages. */
const measurements = {
  start: measureStart,
  opening: measureOpening,
  switches: measureSwitches,
  redraws: measureRedraws,
  arrivals: measureArrivals,
  typing: measureTyping,
  text: measureText,
  held: measureHeldMessages,
  hidden: measureHidden,
  tasks: measureTasks,
  rows: measureDrawnRows,
  music: measureMusic,
  station: measureStation,
  settings: measureSettings,
  feeds: measureFeeds,
  stickers: measureStickers,
  pictures: measurePictures,
  apps: measureMiniApps,
  pets: measurePets,
  calls: measureCalls,
};

const only = process.argv.slice(2);
try {
  for (const [name, measure] of Object.entries(measurements)) {
    if (only.length > 0 && !only.includes(name)) continue;
    console.log(`Measuring: ${name} …`);
    try {
      await measure();
    } catch (error) {
      // a failed measurement doesn't stop the others
      console.error(error);
      process.exitCode = 1;
    }
  }
  printTable();
} finally {
  await closeWorld();
}
