/*
 * Checks chats the way their members meet them, through requests and pushed events: direct chats,
 * the list, groups with their rights, wallpapers and the deletion of an account. Each test starts
 * its own service through `meet`, so nothing carries over between tests. Looking at events empties
 * a guest's buffer, which is why many tests look once before the step that matters; the next look
 * then holds only what that step caused.
 */
import { describe, expect, it } from "vitest";
import { meet } from "./chat-people";

describe("direct chats", () => {
  it("opens one chat per pair and names it when it exists", async () => {
    const [anna, mark] = await meet("anna", "mark");
    const id = await anna.openDirect(mark);
    // Mark asks from his side, which shows that the pair has no direction. `ask` is used because
    // `call` would fail on the 400 expected here.
    const again = await mark.ask("POST", "/chats/", { participants: [anna.id] });
    expect(again).toMatchObject({
      status: 400,
      body: { detail: expect.stringContaining("exists"), chat_id: id },
    });
    // One event each, from the opening: the refused second attempt pushed nothing.
    expect(await mark.types()).toEqual(["chat_changed"]);
    expect(await anna.types()).toEqual(["chat_changed"]);
    expect((await mark.chat(id))?.participants?.map(({ username }) => username)).toEqual(["anna", "mark"]);
  });

  it("waits for an answer where people want to be asked first", async () => {
    const [anna, mark] = await meet("anna", "mark");
    await mark.call("PATCH", `/profiles/${mark.id}/`, { confirm_chats: true });
    const id = await anna.openDirect(mark);
    expect(await anna.types()).toEqual(["chat_request"]);
    expect(await mark.types()).toEqual(["chat_request"]);
    // `pending_for` names the person who has to answer, not the one who asked.
    expect((await anna.chat(id))?.pending_for).toBe(mark.id);
    expect(await anna.refusal("POST", "/messages/", { chat: id, content: "Привет" })).toBe(403);
    // Anna belongs to the chat but is not the one it waits for, so she can't accept her own
    // request.
    expect(await anna.refusal("POST", `/chats/${id}/accept_request/`)).toBe(400);

    expect(await mark.call("POST", `/chats/${id}/accept_request/`)).toMatchObject({ id, pending_for: null });
    // Accepting pushes `chat_request` to every member. The look above emptied the buffer, so this
    // single event is the one from the acceptance.
    expect(await anna.types()).toEqual(["chat_request"]);
    await anna.write(id, "Привет");
  });

  it("disappears for both when a request is declined or somebody deletes it", async () => {
    const [anna, mark] = await meet("anna", "mark");
    await mark.call("PATCH", `/profiles/${mark.id}/`, { confirm_chats: true });
    const declined = await anna.openDirect(mark);
    await mark.call("POST", `/chats/${declined}/decline_request/`);
    expect(await anna.events("chat_removed")).toEqual([
      { type: "chat_removed", chat_id: declined, by: mark.id, reason: "declined" },
    ]);
    // A declined request leaves no chat behind, so the pair can open another; a chat that still
    // existed would answer 400.
    const deleted = await mark.openDirect(anna);
    const phone = await anna.onAnotherDevice();
    // Mark still holds the `chat_removed` of the declined chat. Without this look the loop below
    // would find two events for him where it expects one.
    await mark.events();
    await anna.call("DELETE", `/chats/${deleted}/`);
    for (const device of [anna, phone, mark]) {
      expect(await device.events("chat_removed")).toMatchObject([{ chat_id: deleted, by: anna.id }]);
    }
    expect(await mark.chats()).toEqual([]);
    // The former member gets 404, as though the chat had never been there, and not 403.
    expect(await mark.refusal("GET", `/messages/sync/?chat=${deleted}`)).toBe(404);
  });

  it("keeps blocked people from writing", async () => {
    const [anna, mark] = await meet("anna", "mark");
    const id = await anna.openDirect(mark);
    await mark.call("POST", "/blocks/", { profile_id: anna.id });
    expect((await mark.call("GET", "/blocks/")).blocked).toMatchObject([{ id: anna.id, username: "anna" }]);
    // The block closes the chat to Anna without removing it: once it is lifted, she writes to the
    // same id again.
    expect(await anna.refusal("POST", "/messages/", { chat: id, content: "Эй" })).toBe(403);
    await mark.call("DELETE", "/blocks/", { profile_id: anna.id });
    await anna.write(id, "Эй");
  });
});

describe("the list", () => {
  it("is the member's own, and 304 until it changes for them", async () => {
    const [anna, mark, olga] = await meet("anna", "mark", "olga");
    const id = await anna.openGroup(mark);
    await anna.write(id, "Кто завтра едет?");
    expect(await olga.chats()).toEqual([]);

    const first = await mark.ask("GET", "/chats/");
    const tag = first.headers.get("ETag")!;
    // Sends Mark's tag whoever asks. Anna gets 200 for it because the tag is computed from the
    // user's id together with the list.
    const repeat = (who: typeof mark) => who.askWith("GET", "/chats/", { "If-None-Match": tag });
    expect(await repeat(mark)).toMatchObject({ status: 304, body: null });
    expect((await repeat(anna)).status).toBe(200);

    // A pin belongs to one member, so it changes Mark's list and makes his tag stale while Anna's
    // entry keeps `pinned_at` null.
    await mark.call("POST", `/chats/${id}/pin/`);
    expect((await repeat(mark)).status).toBe(200);
    expect((await anna.chat(id))?.pinned_at).toBeNull();
  });

  it("puts the newest activity first and sums up the last message", async () => {
    const [anna, mark, olga] = await meet("anna", "mark", "olga");
    const older = await anna.openDirect(mark);
    const newer = await anna.openDirect(olga);
    await anna.write(newer, "  Доброе утро  ");
    // Mark's message is the last one written, so it lifts the chat that was opened first above the
    // newer one. Having no text, it is summed up by a label for its location.
    await mark.call("POST", "/messages/", { chat: older, geo_lat: 55.7, geo_lng: 37.6 });
    const list = await anna.chats();
    expect(list.map(({ id }) => id)).toEqual([older, newer]);
    // The spaces around the greeting are gone from the summary.
    expect(list.map(({ last_message }) => last_message?.text)).toEqual(["📍 Геопозиция", "Доброе утро"]);
    expect(list[1]?.last_message).toMatchObject({ sender_id: anna.id, read: false });
  });

  it("mutes for a span, one state for a person's devices only", async () => {
    const [anna, mark] = await meet("anna", "mark");
    const id = await anna.openDirect(mark);
    const phone = await anna.onAnotherDevice();
    // Clears what opening the chat pushed, so that the looks at the end count only the two mutes.
    await anna.events();
    await mark.events();
    const muted = await anna.call("POST", `/chats/${id}/mute/`, { for: "4h" });
    const hours = (Date.parse(muted.muted_until) - Date.now()) / 3_600_000;
    // One decimal place allows a difference below 0.05 hours, which is three minutes: plenty for
    // the time between the answer and this line.
    expect(hours).toBeCloseTo(4, 1);
    expect(await anna.call("POST", `/chats/${id}/mute/`, { for: "forever" })).toEqual({
      muted: true,
      muted_until: null,
    });
    // Anna muted from her first device, twice, and her phone heard of both. Mark is told nothing,
    // and his own state stays unmuted.
    expect(await phone.types()).toEqual(["chat_changed", "chat_changed"]);
    expect(await mark.types()).toEqual([]);
    expect((await mark.chat(id))?.muted).toBe(false);
  });
});

describe("groups", () => {
  it("stay when a member leaves, and go when the owner deletes them", async () => {
    const [anna, mark, olga] = await meet("anna", "mark", "olga");
    const id = await anna.openGroup(mark, olga);
    await mark.events();
    await olga.events();
    // The same request means different things: from a member it is leaving, from the owner further
    // down it removes the group for everybody.
    await mark.call("DELETE", `/chats/${id}/`);
    expect(await mark.types()).toEqual(["chat_removed"]);
    // Those who stay get `group_updated`; only the one who left is told that the chat is gone.
    expect(await olga.types()).toEqual(["group_updated"]);
    expect((await olga.chat(id))?.participants?.map(({ username }) => username)).toEqual(["anna", "olga"]);
    await anna.call("DELETE", `/chats/${id}/`);
    expect(await olga.chats()).toEqual([]);
  });

  it("get a new owner when theirs leaves", async () => {
    const [anna, mark, olga] = await meet("anna", "mark", "olga");
    const id = await anna.openGroup(mark, olga);
    // Olga becomes an admin before the owner leaves, and ownership passes to her although Mark was
    // named first when the group was opened.
    await anna.call("POST", `/chats/${id}/set_admin/`, { user_id: olga.id, rights: ["add"] });
    await anna.call("POST", `/chats/${id}/leave/`);
    expect(await mark.chat(id)).toMatchObject({ creator: olga.id, my_rights: [] });
  });

  it("let people do what their rights allow", async () => {
    const [anna, mark, olga, ivan] = await meet("anna", "mark", "olga", "ivan");
    const id = await anna.openGroup(mark, olga);
    const at = (action: string) => `/chats/${id}/${action}/`;
    expect(await mark.refusal("POST", at("configure"), { name: "Моя" })).toBe(403);
    expect(await mark.refusal("POST", at("add_participants"), { participants: [ivan.id] })).toBe(403);

    // Leaves out "add" and "delete" on purpose of the checks below: Mark can't hand on "delete",
    // which he lacks, but can hand on "info".
    const rights = ["info", "remove", "admins"];
    await anna.call("POST", at("set_admin"), { user_id: mark.id, rights });
    expect((await mark.chat(id))?.my_rights).toEqual(rights);
    await mark.call("POST", at("configure"), { name: "Наша дача" });
    expect((await olga.chat(id))?.name).toBe("Наша дача");

    // only what one has oneself can be given, and the owner is out of reach
    expect(await mark.refusal("POST", at("set_admin"), { user_id: olga.id, rights: ["delete"] })).toBe(403);
    await mark.call("POST", at("set_admin"), { user_id: olga.id, rights: ["info"] });
    // Mark has the "remove" right, yet Olga is out of his reach while she is an admin. Once
    // `remove_admin` has taken that from her, the same request succeeds.
    expect(await mark.refusal("POST", at("remove_participant"), { user_id: olga.id })).toBe(403);
    expect(await mark.refusal("POST", at("remove_participant"), { user_id: anna.id })).toBe(403);
    await mark.call("POST", at("remove_admin"), { user_id: olga.id });
    // Drops the events of her promotion and demotion, since the next look has to equal a single
    // removal.
    await olga.events();
    await mark.call("POST", at("remove_participant"), { user_id: olga.id });
    expect(await olga.events()).toEqual([
      { type: "chat_removed", chat_id: id, by: mark.id, reason: "removed" },
    ]);
    const people = await anna.call("GET", at("participants"));
    // Two people are left: Ivan was never let in, and Olga has been removed.
    expect(people.map(({ group_role }: { group_role: string }) => group_role)).toEqual(["owner", "admin"]);
  });

  it("grow out of a direct chat without showing what was said in it", async () => {
    const [anna, mark, olga] = await meet("anna", "mark", "olga");
    const id = await anna.openDirect(mark);
    await anna.write(id, "Только между нами");
    // The chat keeps its id while it turns from direct into a group, so the calls below go on
    // using the same one.
    await anna.call("POST", `/chats/${id}/add_participants/`, { participants: [olga.id] });
    await mark.write(id, "Всем привет");
    expect(await olga.read(id)).toEqual(["Всем привет"]);
    expect(await mark.read(id)).toEqual(["Только между нами", "Всем привет"]);
    // The unread count follows what Olga may see: one message, not the two that the chat holds.
    expect(await olga.chat(id)).toMatchObject({ kind: "group", unread_count: 1 });
  });
});

it("hangs a wallpaper for everybody, and a person's own over it", async () => {
  const [anna, mark] = await meet("anna", "mark");
  const id = await anna.openDirect(mark);
  await mark.events();
  const hang = (who: typeof anna, scope: string, file: Blob) => {
    const form = new FormData();
    form.set("file", file, "обои.gif");
    form.set("scope", scope);
    return who.ask("POST", `/chats/${id}/wallpaper/`, form);
  };
  const gif = new Blob([Buffer.from("GIF89a\x01\x00\x01\x00\x00\x00\x00;", "latin1")]);
  // The form names each upload "обои.gif", so this refusal shows that the content is judged and
  // not the file name.
  expect((await hang(anna, "chat", new Blob(["просто текст"]))).status).toBe(400);
  await hang(anna, "chat", gif);
  expect(await mark.events()).toEqual([{ type: "wallpaper", chat_id: id }]);
  const { wallpaper } = await mark.call("GET", `/chats/${id}/`);
  // The signing route takes the bare key, so the scheme is cut off. `call` also proves that Mark
  // can have a file signed that Anna uploaded.
  await mark.call("GET", `/media/sign/?key=${wallpaper.url.replace("s3://", "")}`);

  await mark.call("DELETE", `/chats/${id}/wallpaper/?scope=me&hide=1`);
  // Hiding is a choice of its own, `kind: "none"`, laid over the shared wallpaper, which stays in
  // place. Anna's null means that she has chosen nothing.
  expect(await mark.chat(id)).toMatchObject({ wallpaper, my_wallpaper: { kind: "none" } });
  expect((await anna.chat(id))?.my_wallpaper).toBeNull();
});

it("leaves nothing of a deleted account in the chats of others", async () => {
  const [anna, mark] = await meet("anna", "mark");
  await anna.openDirect(mark);
  const group = await anna.openGroup(mark);
  await anna.write(group, "Это исчезнет");
  await mark.write(group, "Это останется");
  await anna.call("POST", "/account/delete/", { password: "secret-1" });
  // The direct chat goes with the account, but the group stays for Mark even though Anna had
  // opened it.
  expect((await mark.chats()).map(({ id }) => id)).toEqual([group]);
  expect(await mark.read(group)).toEqual(["Это останется"]);
});
