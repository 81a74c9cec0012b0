import { shareBotAppLink, tellShared } from "@/platform/links";

/** Shares the link that opens a bot's app, and says what came of it. */
export async function shareMiniApp(title: string, username: string): Promise<void> {
  tellShared(await shareBotAppLink(title || username, username));
}
