/*
 * Runs the pet hooks against a stubbed server: `fetch` gives the same kind of answer to every
 * request, and `receive` passes notifications to the socket as if they had arrived. The stores
 * live in their module and outlast each test, so later tests start from what earlier ones left
 * there.
 */
import { act, renderHook, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { raise } from "@/platform/events";
import { connectUserSocket, disconnectUserSocket } from "@/server/socket";
import { useChatsWithPets, usePetOf, usePetsInChat } from ".";

let here: object[];
let own: object;
let receive: ((data: object) => void) | undefined;

beforeEach(() => {
  receive = undefined;
  vi.stubGlobal("fetch", async () => Response.json({ pets: here, pet: own }));
  vi.stubGlobal(
    "WebSocket",
    class {
      readyState = 1;
      onmessage = (_event: { data: string }) => {};
      constructor() {
        // `onmessage` is looked up only when a message is sent, so a handler assigned after
        // construction is the one called; `act` lets React finish drawing before the test looks.
        receive = (data) =>
          act(() => this.onmessage({ data: JSON.stringify({ type: "notification", data }) }));
      }
      send() {}
      close() {}
    },
  );
});
async function connect(): Promise<(data: object) => void> {
  connectUserSocket("anna");
  await waitFor(() => expect(receive).toBeDefined());
  return receive!;
}
afterEach(() => {
  disconnectUserSocket();
  vi.unstubAllGlobals();
});

it("follows the pets from chat to chat, and draws only when another chat has one", async () => {
  here = [{ id: "rex", chat_id: "a" }, { id: "mia", chat_id: "a" }, { id: "home" }];
  let draws = 0;
  const { result } = renderHook(() => {
    draws += 1;
    return useChatsWithPets();
  });
  const chats = () => [...result.current];
  await waitFor(() => expect(chats()).toEqual(["a"]));
  const tell = await connect();

  const before = draws;
  // Rex is fed and then leaves, but mia keeps "a" in the set, and a message of another type
  // mustn't count as pet news: the set stays the same object and nothing is drawn.
  tell({ type: "pet", action: "feed", pet: { id: "rex", chat_id: "a" } });
  tell({ type: "pet_moved", gone: true, pet: { id: "rex", chat_id: "a" } });
  tell({ type: "presence", pet: { id: "mia" } });
  expect([chats(), draws]).toEqual([["a"], before]);

  tell({ type: "pet_moved", pet: { id: "mia", chat_id: "b" } });
  expect(chats()).toEqual(["b"]);
  tell({ type: "pet_moved", pet: { id: "mia", chat_id: null } });
  expect(chats()).toEqual([]);
});

it("asks what has moved while there was no connection", async () => {
  here = [{ id: "mia", chat_id: "c" }];
  const { result } = renderHook(() => useChatsWithPets());
  // After the first test the pets still count as fresh, so mounting asks nothing; it is this event
  // that fetches the new chat.
  act(() => raise("velk:socket-open"));
  await waitFor(() => expect([...result.current]).toEqual(["c"]));
});

it("keeps the own pet at hand when it leaves a chat, whoever sent it home", async () => {
  own = { id: "rex", name: "Рекс", chat_id: "a" };
  const { result } = renderHook(() => ({ rex: usePetOf("anna"), here: usePetsInChat("a") }));
  await waitFor(() => expect(result.current).toMatchObject({ rex: { name: "Рекс" }, here: [{ id: "rex" }] }));
  const tell = await connect();
  tell({ type: "pet", action: "feed", pet: { id: "rex", chat_id: "a", mood: "happy" } });
  expect(result.current.here).toMatchObject([{ name: "Рекс", mood: "happy" }]);

  // The server's answer changes first, since the message only takes rex out of the chat and makes
  // the store ask for the own pet again.
  own = { id: "rex", name: "Рекс", chat_id: null };
  tell({ type: "pet_moved", gone: true, pet: { id: "rex", chat_id: null } });
  expect(result.current.here).toEqual([]);
  await waitFor(() => expect(result.current.rex).toMatchObject({ name: "Рекс", chat_id: null }));
});
