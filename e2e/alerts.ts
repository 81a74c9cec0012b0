import type { Page } from "@playwright/test";

export interface Alert {
  title: string;
  body: string;
}

/** Lets a page notify its user, and writes down what it shows and how many sounds it plays. */
export async function hearAlerts(page: Page) {
  await page.context().grantPermissions(["notifications"]);
  await page.evaluate(() => {
    const heardAlerts = { alerts: [] as Alert[], sounds: 0, click: () => {} };
    class Notice {
      static permission = "granted";
      static requestPermission = async () => "granted";
      onclick = () => {};
      constructor(title: string, { body }: { body: string }) {
        heardAlerts.alerts.push({ title, body });
        heardAlerts.click = () => this.onclick();
      }
      close() {}
    }
    const play = AudioBufferSourceNode.prototype.start;
    AudioBufferSourceNode.prototype.start = function (...when) {
      heardAlerts.sounds += 1;
      play.apply(this, when);
    };
    Object.assign(globalThis, { Notification: Notice, heardAlerts });
  });
  // browsers play no sound before the user has touched the page
  await page.getByRole("button", { name: "Все", exact: true }).click();
  return {
    alerts: () => page.evaluate(() => heardAlerts.alerts),
    sounds: () => page.evaluate(() => heardAlerts.sounds),
    clickLast: () => page.evaluate(() => heardAlerts.click()),
  };
}

declare global {
  var heardAlerts: { alerts: Alert[]; sounds: number; click: () => void };
}
