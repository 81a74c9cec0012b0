/*
 * Checks scores, levels, ideas and the administrators' figures through requests to a running
 * service, and the joining of snapshots as a plain function. The service tests start from
 * `threePeople`, which signs up two ordinary people and one administrator, and its `call` makes a
 * refusal recognizable by the status in the reply. What arrives over a socket is polled for, since
 * it isn't tied to the answer of a request.
 */
import { expect, test } from "vitest";
import { startTestService } from "../test-service";
import { joinSnapshots } from "./metrics";

async function threePeople(processingMs = 0) {
  const at = await startTestService({ settings: { processingMs } });
  const [anna, boris, staff] = [await at.join("anna"), await at.join("boris"), await at.join("staff")];
  at.service.setProfile("staff", { is_admin: true });
  const call = async ({ access }: typeof anna, method: string, path: string, body?: unknown) => {
    const { status, body: reply } = await at.send(method, path, body, access);
    // A success returns the bare body and a failure adds its status. Matching `status: 403`
    // therefore proves a refusal, and `toEqual` on a success leaves no room for extra fields.
    return status < 300 ? reply : { status, ...reply };
  };
  return { at, anna, boris, staff, call };
}

test("a score is raised once by everybody but its owner, who hears of it", async () => {
  const { at, anna, boris, call } = await threePeople();
  const { frames } = await at.listen(anna);
  const path = `/vibe/${anna.id}/`;
  expect(await call(boris, "GET", path)).toEqual({
    vibe: 0,
    voted: false,
    can_vote: true,
    can_adjust: false,
  });
  expect(await call(boris, "POST", path, { anonymous: true })).toEqual({ vibe: 1 });
  // The conflict answers with the current state as well: the score is still 1, so the second vote
  // wasn't counted.
  expect(await call(boris, "POST", path, {})).toMatchObject({
    status: 409,
    vibe: 1,
    voted: true,
    can_vote: false,
  });
  // The owner gets the same 409, but `voted: false` shows that it isn't for having voted before.
  expect(await call(anna, "POST", path, {})).toMatchObject({ status: 409, voted: false, can_vote: false });
  // Boris voted anonymously, so the history has the entry but names nobody.
  expect((await call(anna, "GET", "/vibe/history/")).items).toMatchObject([{ kind: "profile", who: null }]);
  await expect.poll(() => frames.at(-1)?.data).toEqual({ type: "vibe", vibe: 1 });
});

test("only administrators adjust scores, levels and reasons; what they take is told in words", async () => {
  const { anna, staff, call } = await threePeople();
  const path = `/vibe/${anna.id}/adjust/`;
  expect(await call(anna, "POST", path, { points: 5, reason: "x" })).toMatchObject({ status: 403 });
  // Zero, a fraction and a reason of blanks alone are refused, each beside an otherwise valid
  // field, so only the one flaw can be the cause.
  for (const wrong of [
    { points: 0, reason: "x" },
    { points: 1.5, reason: "x" },
    { points: 1, reason: " " },
  ]) {
    expect(await call(staff, "POST", path, wrong)).toMatchObject({ status: 400 });
  }
  // Points may be negative, and the score isn't held at zero: 0 - 4 gives -4.
  expect(await call(staff, "POST", path, { points: -4, reason: "Спам" })).toEqual({ vibe: -4 });
  const [news] = await call(anna, "GET", "/chats/");
  expect(news).toMatchObject({ kind: "system", unread_count: 1 });
  expect(JSON.stringify(news)).toContain("Причина: Спам");

  const level = { min_vibe: 10, name: "A", color: "#112233", glow: true };
  const save = (levels: unknown[], by = staff) => call(by, "PUT", "/vibe-levels/", { bar_length: 5, levels });
  expect(await save([level], anna)).toMatchObject({ status: 403 });
  // Each wrong level is sent next to a valid one. The first is flawless by itself and fails only
  // because two levels would start at 10.
  for (const wrong of [
    { ...level },
    { ...level, min_vibe: 0 },
    { ...level, min_vibe: 2, color: "red" },
    null,
  ]) {
    expect(await save([level, wrong])).toMatchObject({ status: 400 });
  }
  expect(await save([level])).toEqual({ bar_length: 5, levels: [level] });
  expect(await call(anna, "GET", "/vibe-levels/")).toEqual({ bar_length: 5, levels: [level] });
  // Levels are readable by ordinary members, as the line above shows; reasons are not.
  expect(await call(anna, "GET", "/vibe-reasons/")).toMatchObject({ status: 403 });
});

test("ideas bear no names, are voted for once, and leave the board when they are carried out", async () => {
  const { anna, boris, staff, call } = await threePeople();
  // Two letters between blanks are too short, while the four of "Лупа" are enough.
  expect(await call(anna, "POST", "/ideas/", { text: " ab " })).toMatchObject({ status: 400 });
  const { idea } = await call(anna, "POST", "/ideas/", { text: "Лупа" });
  const act = (by: typeof anna, action: string, value?: number) =>
    call(by, "POST", `/ideas/${idea.id}/${action}/`, { value });
  const list = async (by: typeof anna, sort: string) => (await call(by, "GET", `/ideas/?sort=${sort}`)).items;
  expect(JSON.stringify(await list(boris, "top"))).not.toContain(anna.id);
  // In order: Anna votes for her own idea, Boris sends a value that isn't a vote, and Boris tries
  // to close an idea without being an administrator.
  expect([await act(anna, "vote", 1), await act(boris, "vote", 7), await act(boris, "done")]).toMatchObject([
    { status: 400 },
    { status: 400 },
    { status: 403 },
  ]);
  expect(await act(boris, "vote", 1)).toMatchObject({
    idea: { likes: 1, my_vote: 1, mine: false },
    my_vibe: 5,
  });
  // A vote can't be turned round either: after 1, a -1 is a conflict and not a change.
  expect(await act(boris, "vote", -1)).toMatchObject({ status: 409 });
  const { vibe, items } = await call(anna, "GET", "/vibe/history/");
  // The like brought the author 10 points and the voter 5, and the author's history doesn't say
  // who it was.
  expect([vibe, items[0]]).toMatchObject([10, { kind: "idea_like", who: null, idea: "Лупа" }]);
  expect(await act(staff, "done")).toMatchObject({ idea: { status: "done" } });
  // The empty objects check only how many ideas each list has: none on the board, one among the
  // finished, one among Anna's own.
  expect([await list(anna, "top"), await list(anna, "done"), await list(anna, "mine")]).toMatchObject([
    [],
    [{}],
    [{}],
  ]);
});

test("what is said to the idea box goes on the board", async () => {
  // Processing is set to take a minute, far longer than the test runs, so the transcript is still
  // "pending" when the board is read.
  const { at, anna, boris, call } = await threePeople(60_000);
  const box = await call(anna, "GET", "/ideabox/");
  const form = new FormData();
  form.set("file", new File(["OggS and so on"], "voice.ogg"));
  const { body: file } = await at.send("POST", "/voice/upload/", form, anna.access);
  const voice_url = file.file_url;
  await call(anna, "POST", "/messages/", { chat: box.id, voice_url, voice_duration: 3 });
  const { items } = await call(boris, "GET", "/ideas/?sort=new");
  expect(items).toMatchObject([{ text: "", transcript: "pending", voice: { url: voice_url, duration: 3 } }]);
});

test("figures are the administrators', and count what is there", async () => {
  const { at, anna, staff, call } = await threePeople();
  expect(await call(anna, "GET", "/admin/metrics/")).toMatchObject({ status: 403 });
  const { socket } = await at.listen(anna);
  socket.send(JSON.stringify({ type: "active", active: true }));
  // Gives Anna one point, which is the single entry expected in `vibe_top` below.
  await call(staff, "POST", `/vibe/${anna.id}/`, {});
  // The "active" frame is handled independently of the requests, so the live figures are asked for
  // until they show it. Three people exist, but only Anna has a socket open.
  await expect
    .poll(async () => (await call(staff, "GET", "/admin/metrics/?range=7d&tz=540")).live)
    .toMatchObject({
      online: 1,
      connected: 1,
      sockets: 1,
      users_online: [{ username: "anna", active: true }],
    });
  const report = await call(staff, "GET", "/admin/metrics/?range=7d&tz=540");
  expect(report).toMatchObject({ totals: { users: 3, users_24h: 3 }, step_s: 3600, vibe_top: [{ vibe: 1 }] });
  // Seven days in steps of 3600 seconds make 7 × 24 = 168 points. The daily series has 30 entries
  // even though the range is a week.
  expect([report.timeline.length, report.daily.length, report.hours.length]).toEqual([168, 30, 24]);
  // `toISOString` gives the date in UTC, which is why the request below asks with `tz=0`; another
  // offset could put the sign-ups on a neighbouring day.
  const today = new Date().toISOString().slice(0, 10);
  const joined = (from: string, to = today) =>
    call(staff, "GET", `/admin/registrations/?from=${from}&to=${to}&tz=0`);
  // The range begins long before anybody joined, yet `days` must have exactly one entry: days
  // without sign-ups are left out.
  expect(await joined("2025-01-01")).toMatchObject({
    count: 3,
    unit: "day",
    days: [{ date: today, count: 3 }],
  });
  expect(await joined("next week")).toMatchObject({ status: 400 });
});

test("snapshots that are joined keep the peak and weigh by their minutes", () => {
  const part = { id: "1", online: 2, peak: 3, cpu: null, mem: 10, minutes: 1 };
  // Online is weighed by minutes: (2 × 1 + 6 × 3) / 4 = 5. The peak is the larger of 3 and 9. The
  // missing cpu value is skipped and not counted as zero, which leaves 50, and the minutes add up
  // to 4.
  expect(joinSnapshots(0, [part, { ...part, online: 6, peak: 9, cpu: 50, minutes: 3 }])).toEqual({
    ...{ id: "0", online: 5, peak: 9, cpu: 50, mem: 10, minutes: 4 },
  });
});
