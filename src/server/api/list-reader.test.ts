import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { ListReader } from "./list-reader";

const bytesOf = (text: string) => new TextEncoder().encode(text).buffer;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** One that has read a list already: it goes through the next ones record by record. */
async function experienced<T extends { id: number }>(text: string) {
  const reader = new ListReader<T>();
  const list = await reader.read(bytesOf(text));
  await vi.runAllTimersAsync();
  return { reader, list };
}

it("reads what JSON.parse reads, whatever signs the texts hold", async () => {
  const lists: unknown[][] = [
    [],
    [{ text: 'a "quoted", ] } \\', nested: [{ deep: [[], {}] }] }, { text: "\\" }, [1, [2]], "x,y", 3, null],
    // letters of two and four bytes lie across the pieces in which the text is decoded
    [{ text: "я😀".repeat(40_000) }, { text: "конец" }],
  ];
  for (const list of lists) {
    for (const text of [JSON.stringify(list), ` ${JSON.stringify(list, null, 2)}\n`]) {
      expect(await new ListReader().read(bytesOf(text))).toEqual(list);
      const { reader } = await experienced("[0]");
      expect(await reader.read(bytesOf(text))).toEqual(list);
    }
  }
});

it("gives the same record for what is said again, wherever it stands", async () => {
  const text = '[{"id":1,"text":"a"},{"id":2,"text":"b"}]';
  const { reader, list } = await experienced<{ id: number; text: string }>(text);
  const [first, second] = list;
  const [third, fourth] = await reader.read(bytesOf('[{"id":2,"text":"b"},{"id":1,"text":"c"}]'));
  expect(third).toBe(second);
  expect(fourth).toEqual({ ...first, text: "c" });
});

it.each(["", "{}", '{"error":"E"}', "[1,2", "[1,]", "[,1]", "[1] 2", '["a]', "<html>", "[1}", "null"])(
  "refuses %j",
  async (text) => {
    await expect(new ListReader().read(bytesOf(text))).rejects.toThrow();
    const { reader } = await experienced("[0]");
    await expect(reader.read(bytesOf(text))).rejects.toThrow();
  },
);
