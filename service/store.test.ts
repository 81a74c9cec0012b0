/*
 * Checks that records outlive the store that took them, and that a service folder has one user at
 * a time. The tests share `folder`, made anew for each; they write through one Store or service
 * and read through another, so only what reached the disk counts. Timed tests use fake timers,
 * which must be on before the first put sets its timer.
 */
import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { FolderInUse } from "./index";
import { Store } from "./store";
import { startTestService } from "./test-service";

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "ovk-store-"));
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  // A service started on this folder removes it too, so `force` keeps a missing folder from
  // failing the test.
  rmSync(folder, { recursive: true, force: true });
});

/**
 * A new store has nothing in memory, so this shows the disk and not what the store under test
 * still holds.
 */
const readBack = (name: string) => new Store(folder).collection(name).all();

describe("what was stored", () => {
  test("half a second ago is on disk", () => {
    vi.useFakeTimers();
    new Store(folder).collection("messages/a-1").put({ id: "1" });
    expect(readBack("messages/a-1")).toEqual([]);
    // Passes the write delay of 400 ms; before it, the put was only in memory.
    vi.advanceTimersByTime(500);
    expect(readBack("messages/a-1")).toEqual([{ id: "1" }]);
    // The dots don't fit the pattern for names, so it throws before a path is made.
    expect(() => new Store(folder).collection("messages/../../x")).toThrow();
  });

  test("just before the end is on disk", () => {
    const store = new Store(folder);
    store.collection("notes").put({ id: "last" });
    store.close();
    expect(readBack("notes")).toEqual([{ id: "last" }]);
  });

  test("while the disk took nothing gets there later", () => {
    vi.useFakeTimers();
    const told = vi.spyOn(console, "error").mockImplementation(() => {});
    const store = new Store(folder);
    store.collection("messages/a").put({ id: "1" });
    // A file where the folder should be makes every write of "messages/a" fail, while "notes" can
    // still be written.
    writeFileSync(join(folder, "messages"), "in the way");
    store.collection("notes").put({ id: "2" });
    // Covers tries at 400, 5400 and 10,400 ms. All three fail, but only the first is reported.
    vi.advanceTimersByTime(12_000);
    expect(readBack("notes")).toEqual([{ id: "2" }]);
    expect(told).toHaveBeenCalledOnce();
    rmSync(join(folder, "messages"));
    // Reaches the next try at 15,400 ms. Its success prints a message too, so the count of calls
    // is checked before this.
    vi.advanceTimersByTime(5000);
    expect(readBack("messages/a")).toEqual([{ id: "1" }]);
  });
});

// Text that is cut off or isn't a list yields nothing; from a list, the entries with a string id
// are kept.
test.each([
  ['[{"id":"1"},{"id":', []],
  ['{"id":"1"}', []],
  ['[{"id":"1"},null,{"name":"x"}]', [{ id: "1" }]],
])("a damaged file is set aside, and what can be read of it stays: %s", (text, left) => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  mkdirSync(join(folder, "messages"));
  writeFileSync(join(folder, "messages/a.json"), text);
  const store = new Store(folder);
  expect(store.collection("messages/a").all()).toEqual(left);
  // Writes the rescued records to a new file under the old name. When none were left there is no
  // such file, which reads as empty as well.
  store.close();
  expect(readBack("messages/a")).toEqual(left);
  expect(readdirSync(join(folder, "messages"))).toContainEqual(expect.stringMatching(/^a\.json\.damaged-/));
});

describe("a folder", () => {
  test("belongs to one run, which a second one can name", async () => {
    const { service } = await startTestService({ folder });
    service.tellAddress("http://localhost:5173/");
    // Not awaited here, so that both expectations can look at the same refusal.
    const second = startTestService({ folder });
    await expect(second).rejects.toBeInstanceOf(FolderInUse);
    await expect(second).rejects.toMatchObject({ address: "http://localhost:5173/" });
    await service.addAccount({ login: "anna", password: "secret-1" });
    // Gives the folder up and writes the account, which the third start must find.
    await service.close();
    const third = await startTestService({ folder });
    expect(third.service.setProfile("anna", {}).username).toBe("anna");
  });

  // The first number is far above the process ids that Linux hands out. The second is this test
  // run's own, so it surely exists: a living process alone mustn't count as a holder.
  test.each([
    ["a process that is gone", { pid: 2 ** 30, port: 1 }],
    ["a number that another process has now", { pid: process.pid, port: 1 }],
  ])("isn't held by %s", async (_what, holder) => {
    // The lock lies beside the folder, not in it.
    writeFileSync(`${folder}.lock`, JSON.stringify({ since: Date.now(), address: "", ...holder }));
    await startTestService({ folder });
  });

  test("whose filling was broken off is filled anew, a full one never", async () => {
    const begun = new Store(folder);
    // Leaves the folder as a start that broke off during filling would.
    begun.collection("filling").put({ id: "begun" });
    begun.close();
    const first = await startTestService({ folder, state: "people" });
    const { id } = await first.service.addAccount({ login: "guest", password: "secret-1" });
    expect(first.service.setProfile("mina", {}).username).toBe("mina");
    await first.service.close();
    const second = await startTestService({ folder, state: "people" });
    // The same id shows that the account is the one added before, not one made by another filling.
    expect(second.service.setProfile("guest", {}).id).toBe(id);
  });
});
