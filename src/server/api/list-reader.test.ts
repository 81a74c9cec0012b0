import { expect, it } from "vitest";
import { ListReader } from "./list-reader";

const replyOf = (text: string) => new Response(text);

/** One that has read a list already: it goes through the next ones record by record. */
async function experienced(text: string) {
  const reader = new ListReader();
  const list = (await reader.read(replyOf(text))) as unknown[];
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
      expect(await new ListReader().read(replyOf(text))).toEqual(list);
      const { reader } = await experienced("[0]");
      expect(await reader.read(replyOf(text))).toEqual(list);
    }
  }
});

it("gives the same record for what is said again, wherever it stands", async () => {
  const { reader, list } = await experienced('[{"id":1,"text":"a"},{"id":2,"text":"b"}]');
  // the second reply is compared with the records of the first one, later ones with the texts before
  let b = list[1];
  for (const text of ["c", "d", "e"]) {
    const next = await reader.read(replyOf(`[{"id":2,"text":"b"},{"id":1,"text":"${text}"}]`));
    const [same, changed] = next as unknown[];
    expect(same).toBe(b);
    expect(changed).toEqual({ id: 1, text });
    b = same as typeof b;
  }
});

it.each(["{}", '{"error":"E"}', "null"])("gives %j as it is", async (text) => {
  expect(await new ListReader().read(replyOf(text))).toEqual(JSON.parse(text));
  const { reader } = await experienced("[0]");
  expect(await reader.read(replyOf(text))).toEqual(JSON.parse(text));
});

it.each(["", "[1,2", "[1,]", "[,1]", "[1] 2", '["a]', "<html>", "[1}"])("refuses %j", async (text) => {
  await expect(new ListReader().read(replyOf(text))).rejects.toThrow();
  const { reader } = await experienced("[0]");
  await expect(reader.read(replyOf(text))).rejects.toThrow();
});
