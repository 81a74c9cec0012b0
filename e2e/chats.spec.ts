import { expect, openChat, test, write } from "./fixtures";

test.use({ state: "sample" });

test("what one writes the other reads at once, also after a cut", async ({
  service,
  open,
  expectedErrors,
}) => {
  expectedErrors.push(/WebSocket|ERR_INTERNET_DISCONNECTED/);
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await openChat(anna, "Борис");
  await openChat(boris, "Анна");
  const read = (text: string) => boris.page.getByRole("main").getByText(text);

  await write(anna, "Беру седло");
  await expect(read("Беру седло")).toHaveCount(1);

  await boris.page.context().setOffline(true);
  service.cutSockets("boris");
  await write(anna, "И звонок к нему");
  await expect(anna.page.getByRole("main").getByText("И звонок к нему")).toHaveCount(1);
  await boris.page.context().setOffline(false);
  await expect(read("И звонок к нему")).toHaveCount(1);
  await expect(read("Беру седло")).toHaveCount(1);
});
