import { act, renderHook, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { connectUserSocket, disconnectUserSocket } from "@/server/socket";
import { useChatsWithPets } from ".";

let here: object[];
let receive: (data: object) => void;

beforeEach(() => {
  vi.stubGlobal("fetch", async () => Response.json({ pets: here }));
  vi.stubGlobal(
    "WebSocket",
    class {
      readyState = 1;
      onmessage = (_event: { data: string }) => {};
      constructor() {
        receive = (data) =>
          act(() => this.onmessage({ data: JSON.stringify({ type: "notification", data }) }));
      }
      send() {}
      close() {}
    },
  );
});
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
  connectUserSocket("anna");
  await waitFor(() => expect(receive).toBeDefined());

  const before = draws;
  receive({ type: "pet", action: "feed", pet: { id: "rex", chat_id: "a" } });
  receive({ type: "pet_moved", gone: true, pet: { id: "rex", chat_id: "a" } });
  receive({ type: "presence", pet: { id: "mia" } });
  expect([chats(), draws]).toEqual([["a"], before]);

  receive({ type: "pet_moved", pet: { id: "mia", chat_id: "b" } });
  expect(chats()).toEqual(["b"]);
  receive({ type: "pet_moved", pet: { id: "mia", chat_id: null } });
  expect(chats()).toEqual([]);
});
