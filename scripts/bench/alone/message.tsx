/** What a message that arrives costs an open chat, by the number of messages that its reader has gone through. */
import "@/styles/index.css";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { ChatWindow } from "@/components/conversation/window";
import { raise } from "@/platform/events";
import type { Message } from "@/server/api/records";
import { chatList, openChat } from "@/stores/chats";
import { conversationOf } from "@/stores/conversation";
import { ownProfile } from "@/stores/profile";

const ROUNDS = 100;
const START = Date.parse("2026-01-01");

/**
 * Messages are a minute apart, so a higher number is also a later time. Numbers divisible by three
 * come from "anna", the reader's own profile.
 */
const messageAt = (chat: string, at: number): Message => ({
  id: `${chat}-${at}`,
  chat,
  sender: { id: at % 3 ? "boris" : "anna", username: "boris" },
  content: `№ ${at}`,
  created_at: new Date(START + at * 60_000).toISOString(),
  is_read: true,
});

const frame = () => new Promise(requestAnimationFrame);

async function timeMessages(held: number): Promise<number[]> {
  const chat = `held-${held}`;
  const messages = Array.from({ length: held }, (_, at) => messageAt(chat, at));
  chatList.set([{ id: chat, kind: "direct" }]);
  // Marks these messages as the newest end of a chat that has older ones too.
  conversationOf(chat).take({ from: "newest", messages, hasOlder: true, hasNewer: false });
  openChat.set({ id: chat });
  const box = document.body.appendChild(document.createElement("div"));
  box.style.height = "800px";
  const root = createRoot(box);
  root.render(<ChatWindow chatId={chat} />);
  while (!box.querySelector(".chat-scroll li")) await frame();
  // The first row is there, but work that follows it may still run; 60 more frames keep that out
  // of the measured times.
  for (let each = 0; each < 60; each++) await frame();
  // the chat keeps all of its messages while the user looks at older ones
  const feed = box.querySelector<HTMLElement>(".chat-scroll")!;
  feed.dispatchEvent(new WheelEvent("wheel"));
  feed.scrollTop -= 1000;
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    // Starts each round in a new frame, apart from the work of the one before.
    await frame();
    // Numbering goes on where the held messages end: with 100 held, the first to arrive is number
    // 100, so no id repeats.
    const message = messageAt(chat, held + round);
    const startedAt = performance.now();
    // React would otherwise be free to render later; flushSync makes it update the DOM before the
    // clock is read again.
    flushSync(() => void raise("velk:ping", { chat_id: chat, message }));
    times.push(performance.now() - startedAt);
  }
  root.unmount();
  box.remove();
  return times;
}

/** Milliseconds of each message. */
export async function timeAll(counts: readonly number[]): Promise<number[][]> {
  // Every request gets the same empty answer, so no service or network delay enters the times.
  window.fetch = async () =>
    Response.json({ messages: [], deleted: [], authors: [], now: "2027", has_more: false });
  ownProfile.set({ id: "anna", username: "anna" });
  await ChatWindow.prefetch();
  const times: number[][] = [];
  // Counts of 100 and 10,000 run as 100, 10,000, 100, 10,000, and the slice below keeps the last
  // two.
  for (const count of [...counts, ...counts]) times.push(await timeMessages(count));
  // the first ones warm the code up
  return times.slice(counts.length);
}
