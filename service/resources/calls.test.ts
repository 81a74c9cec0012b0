/*
 * Plays calls through between guests who speak to the service in frames, as clients do. A step is
 * usually a `speak`, then a look with `heard` at the speaker, then one at those who should have
 * been told. A look uses up what has arrived, so looks whose result is dropped clear the way for
 * the next expectation. Settings are shortened where a test waits for a timer.
 */
import { expect, test, vi } from "vitest";
import { type Guest, meet } from "./chat-people";

/** The signals about calls since the last look, shortly: "call_accept from boris". */
async function heard(...guests: Guest[]): Promise<string[][]> {
  // One list for each guest, in the order of the arguments.
  return Promise.all(
    guests.map(async (guest) => {
      const frames = await guest.frames();
      return frames.flatMap(({ type, signal_type, data = {} }) => {
        const { type: kind, peers, from_user_id, status } = data as Record<string, unknown>;
        if (type === "notification" && kind === "incoming_call")
          return [`incoming_call from ${from_user_id}`];
        if (type !== "call_signal") return [];
        // `peers` wins over `status`, and that over the sender: the end of a call of two reads
        // "call_end ended", somebody leaving a group "call_end from" and their id. Several peers
        // come out joined by commas.
        const about = peers ?? status ?? (from_user_id ? `from ${from_user_id}` : "");
        return [`${signal_type} ${about}`.trim()];
      });
    }),
  );
}

/**
 * Everything belongs to call "c" unless the fields name another.
 */
const speak = (guest: Guest, type: string, fields: Record<string, unknown> = {}) =>
  guest.sendFrame({ type, data: { call_id: "c", ...fields } });

test("a call of two rings everywhere, is taken once, and passes what the two say to each other", async () => {
  const [anna, boris, mina] = await meet("anna", "boris", "mina");
  const phone = await boris.onAnotherDevice("android");
  const chat_id = await anna.openDirect(boris);
  await heard(anna, boris, phone, mina);

  speak(anna, "call_invite", { chat_id, to_user_id: boris.id, call_type: "audio" });
  await heard(anna);
  // The page gets the signal itself; the phone, told apart by its platform, gets a notification
  // instead.
  expect(await heard(boris, phone)).toEqual([
    [`call_invite from ${anna.id}`],
    [`incoming_call from ${anna.id}`],
  ]);
  speak(boris, "webrtc_offer", { to_user_id: anna.id }); // hasn't joined yet
  speak(boris, "call_accept", { to_user_id: anna.id, screen: true });
  await heard(boris);
  speak(phone, "call_accept", { to_user_id: anna.id });
  // The first comes from Boris's answer on the page, the second replies to the phone's own answer,
  // which was too late.
  expect(await heard(phone)).toEqual([["call_handled_elsewhere", "call_end ended"]]);
  // Just one signal: neither the offer sent before joining nor the phone's answer was passed on.
  expect(await heard(anna)).toEqual([[`call_accept from ${boris.id}`]]);

  speak(anna, "webrtc_offer", { to_user_id: boris.id });
  // Neither Mina nor the phone holds a seat in the call, so what they send reaches nobody.
  speak(mina, "webrtc_offer", { to_user_id: boris.id });
  speak(phone, "call_end", { to_user_id: anna.id });
  await heard(anna, mina, phone);
  speak(boris, "call_end", { to_user_id: anna.id, status: "ended" });
  expect(await heard(boris, anna)).toEqual([[`webrtc_offer from ${anna.id}`], ["call_end ended"]]);
});

test("nobody rings for ever, nor at somebody who has blocked the caller", async () => {
  const [anna, boris] = await meet("anna", "boris");
  const chat_id = await anna.openDirect(boris);
  // Set through Anna, but the service reads it for whoever is rung: ringing now ends after 30 ms.
  anna.settings({ callRingMs: 30 });
  await heard(anna, boris);
  speak(anna, "call_invite", { chat_id, to_user_id: boris.id });
  // Looks again until the timer has fired; looks before that find nothing and fail.
  await vi.waitFor(async () => expect((await heard(anna))[0]).toEqual(["call_end missed"]));
  expect((await heard(boris))[0]).toEqual([`call_invite from ${anna.id}`, "call_end missed"]);

  await boris.call("POST", "/blocks/", { profile_id: anna.id });
  await heard(boris);
  // Boris isn't rung this time, yet the timer runs as usual, so to Anna it seems that he just
  // didn't answer.
  speak(anna, "call_invite", { call_id: "d", chat_id, to_user_id: boris.id });
  await vi.waitFor(async () => expect((await heard(anna))[0]).toEqual(["call_end missed"]));
});

test("whoever takes a group's call as its ringing ends comes in all the same", async () => {
  const [anna, boris, mina] = await meet("anna", "boris", "mina");
  const chat_id = await anna.openGroup(boris, mina);
  anna.settings({ callRingMs: 30 });
  await heard(anna, boris, mina);
  // No `to_user_id`: that makes it a call of the whole group.
  speak(anna, "call_invite", { chat_id });
  // By now Boris is no longer rung but counted among the missed, which still lets him in. The
  // invitation may turn up in the same look, hence `toContain`.
  await vi.waitFor(async () => expect((await heard(boris))[0]).toContain("call_handled_elsewhere"));
  speak(boris, "call_accept");
  await heard(boris);
  expect((await heard(anna))[0]).toEqual([`call_peers ${[anna.id, boris.id]}`]);
});

test("a call of two grows, and goes on for those who stay", async () => {
  const [anna, boris, mina] = await meet("anna", "boris", "mina");
  const chat_id = await anna.openDirect(boris);
  // Boris can add Mina only because they share a chat.
  await boris.openDirect(mina);
  anna.settings({ callGoneMs: 30 });
  speak(anna, "call_invite", { chat_id, to_user_id: boris.id });
  await heard(anna, boris, mina);
  speak(boris, "call_accept");
  speak(boris, "call_accept"); // hears no offer yet
  await heard(boris);
  expect(await heard(anna)).toEqual([Array(2).fill(`call_accept from ${boris.id}`)]);

  speak(anna, "call_add", { user_ids: [mina.id] }); // a stranger to Anna
  speak(boris, "call_add", { user_ids: [mina.id] });
  await heard(anna, boris);
  // With somebody added, the call counts as a group's, so Mina's page gets the notification, too.
  // It names Anna, who began the call, and not Boris, who added her.
  expect((await heard(mina))[0]).toEqual([`incoming_call from ${anna.id}`]);
  speak(mina, "call_accept");
  await heard(mina);
  expect((await heard(anna))[0]).toEqual([`call_peers ${[anna.id, boris.id, mina.id]}`]);

  boris.cut();
  // After 30 ms without a page Boris loses his seat. As the call is a group's by now, it goes on,
  // and Anna hears who is left.
  await vi.waitFor(async () =>
    expect((await heard(anna))[0]).toEqual([`call_end from ${boris.id}`, `call_peers ${[anna.id, mina.id]}`]),
  );
  await boris.connect();
  speak(boris, "webrtc_media", { to_user_id: anna.id }); // doesn't know yet that he was away for too long
  // He is the only one in the list: that tells him that he is out of the call.
  expect(await heard(boris)).toEqual([[`call_peers ${boris.id}`]]);
});

/** Anna has called Boris, and he has answered. */
async function meetInCall() {
  const [anna, boris] = await meet("anna", "boris");
  const chat_id = await anna.openDirect(boris);
  speak(anna, "call_invite", { chat_id, to_user_id: boris.id });
  await heard(anna, boris);
  speak(boris, "call_accept");
  // Empties both queues, so a test begins with nothing heard.
  await heard(boris, anna);
  return [anna, boris] as const;
}

test("whoever was away when the others left hears it with their first word", async () => {
  const [anna, boris] = await meetInCall();
  // Only the connection is gone and his seat is kept, so the call ends while he can't be told.
  boris.cut();
  speak(anna, "call_end", { to_user_id: boris.id });
  await heard(anna);
  await boris.connect();
  speak(boris, "webrtc_media", { to_user_id: anna.id });
  await vi.waitFor(async () => expect((await heard(boris))[0]).toEqual(["call_end ended"]));
});

test("a call goes on through a new connection while the service still holds the dead one", async () => {
  const [anna, boris] = await meetInCall();
  // There is no `cut` before this: the old connection still holds the seat, and the first signal
  // from the new one isn't passed on.
  await boris.connect();
  speak(boris, "webrtc_media", { to_user_id: anna.id }); // so far it could be another tab
  await heard(boris);
  expect(await heard(anna)).toEqual([[]]);
  // At 0 ms any silence is long enough, so the next signal moves the seat to the new connection,
  // which may then also hang up.
  anna.settings({ callSilentMs: 0 });
  speak(boris, "webrtc_media", { to_user_id: anna.id });
  speak(boris, "call_end");
  await heard(boris);
  expect(await heard(anna)).toEqual([[`webrtc_media from ${boris.id}`, "call_end ended"]]);
});
