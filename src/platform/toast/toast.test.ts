/*
 * Checks how the list of toasts changes when one is replaced, crowded out or dismissed; it is
 * emptied before each test, since the store is shared.
 */
import { beforeEach, expect, it } from "vitest";
import { toast, toasts } from ".";

const texts = () => toasts.get().map((entry) => entry.text);
beforeEach(() => toasts.set([]));

it("puts a toast with a visible one's id in its place, its time anew", () => {
  toast.loading("Загрузка…", { id: "file" });
  toast("Скопировано");
  const before = toasts.get()[0]!.shown;
  toast.success("Файл сохранён", { id: "file" });
  expect(texts()).toEqual(["Файл сохранён", "Скопировано"]);
  expect(toasts.get()[0]).toMatchObject({ kind: "success", duration: 3000 });
  expect(toasts.get()[0]!.shown).toBeGreaterThan(before);
});

it("keeps the screen free: the oldest passing toast makes room, a waiting one stays", () => {
  toast.loading("Загрузка…");
  // Three errors fill the four places; "4" then pushes out "1", and "5" pushes out "2".
  for (const text of ["1", "2", "3", "4", "5"]) toast.error(text);
  expect(texts()).toEqual(["Загрузка…", "3", "4", "5"]);
});

it("ignores the dismissal of a toast that has gone", () => {
  const id = toast("раз");
  toast.dismiss(id);
  const list = toasts.get();
  toast.dismiss(id);
  // The same array by identity: the second dismissal never touches the store.
  expect(toasts.get()).toBe(list);
});
