import { expect, test } from "vitest";
import { gradientPng } from "./pictures";
import { type Person, startTestService, type TestService } from "./test-service";

/**
 * A multiple of 256, so `i * 31` alone would repeat the same bytes in each piece; the piece number
 * added to it makes their first bytes 0, 1 and 2. Two full pieces and 5000 bytes more give the
 * total of 3.
 */
const CHUNK = 4 * 1024 ** 2;
/**
 * 32 lower-case hexadecimal digits; the test of bad ids varies length and case.
 */
const ID = "0123456789abcdef0123456789abcdef";

/** Every byte tells its place, so that a swapped or repeated piece shows. */
const content = Buffer.alloc(2 * CHUNK + 5000, 0).map((_, i) => (i * 31 + Math.floor(i / CHUNK)) & 0xff);

/**
 * Index 2 asks for more than `content` has left, and `subarray` shortens that to the last 5000
 * bytes. `fields` are set last, so they replace a field of the same name instead of adding a
 * second one.
 */
function chunkForm(index: number, fields: Record<string, string> = {}, id = ID): FormData {
  const form = new FormData();
  form.set("upload_id", id);
  form.set("index", String(index));
  form.set("total", "3");
  form.set("chunk", new Blob([content.subarray(index * CHUNK, (index + 1) * CHUNK)]), "part");
  if (index === 2) form.set("file_name", "film.bin");
  for (const [name, value] of Object.entries(fields)) form.set(name, value);
  return form;
}

function fileForm(file: File, fields: Record<string, string> = {}): FormData {
  const form = new FormData();
  form.set("file", file);
  for (const [name, value] of Object.entries(fields)) form.set(name, value);
  return form;
}

/**
 * The key becomes a query value, so its special signs have to be encoded. The right to see the
 * file is checked for `person` here; the address that comes back is then opened without a token.
 */
async function signedUrl(client: TestService, file_url: string, person: Person): Promise<string> {
  const key = encodeURIComponent(file_url.replace("s3://", ""));
  return (await client.send("GET", `/media/sign/?key=${key}`, undefined, person.access)).body.url;
}

test("a large file arrives whole, whatever was lost on the way", async () => {
  const client = await startTestService();
  const anna = await client.join("anna");
  const put = (index: number, fields = {}) =>
    client.send("POST", "/upload/chunk/", chunkForm(index, fields), anna.access);

  // nothing has arrived: everything before the last is missing
  expect(await put(2)).toMatchObject({ status: 409, body: { missing: [0, 1] } });
  expect((await put(0)).status).toBe(200);
  // Piece 1 is answered with 200 and is lost all the same. Only the answer to the last piece shows
  // the gap, so a client has to send what `missing` names and then the last piece again.
  client.service.settings({ loseChunk: 1 });
  expect((await put(1)).status).toBe(200);
  expect(await put(2)).toMatchObject({ status: 409, body: { missing: [1] } });
  // the browser repeats a request when the connection broke: both count once
  await Promise.all([put(1), put(1)]);
  // Two last pieces at once must not make two files: both get the same record, and so does a
  // repeat after the file is complete.
  const [record, again] = await Promise.all([put(2), put(2)]);
  expect(record.body).toMatchObject({ file_name: "film.bin", file_size: content.length });
  expect(again.body).toEqual(record.body);
  expect((await put(2)).body).toEqual(record.body);

  const answer = await fetch(await signedUrl(client, record.body.file_url, anna));
  expect(Buffer.from(await answer.arrayBuffer()).equals(content)).toBe(true);
});

test("a compressed upload answers when the work is done", async () => {
  const client = await startTestService({ settings: { processingMs: 1000 } });
  const anna = await client.join("anna");
  for (const index of [0, 1]) await client.send("POST", "/upload/chunk/", chunkForm(index), anna.access);
  const last = await client.send("POST", "/upload/chunk/", chunkForm(2, { compress: "video" }), anna.access);
  expect(last.body).toEqual({ processing: true });
  // The last piece was answered without a record, so the client has to ask for it by the upload's
  // id: 202 while the work goes on, then 200 with the file's address.
  const poll = () => client.send("GET", `/upload/chunk/${ID}/`, undefined, anna.access);
  expect((await poll()).status).toBe(202);
  await expect.poll(async () => (await poll()).status).toBe(200);
  expect((await poll()).body.file_url).toMatch(/^s3:/);
});

test("an upload belongs to its user, and its id never becomes a path", async () => {
  const client = await startTestService();
  const anna = await client.join("anna");
  const boris = await client.join("boris");
  for (const index of [0, 1]) await client.send("POST", "/upload/chunk/", chunkForm(index), anna.access);
  // Anna's first two pieces are there under the same id, yet Boris is told that both are missing:
  // an id counts only together with its user.
  expect((await client.send("POST", "/upload/chunk/", chunkForm(2), boris.access)).body).toEqual({
    missing: [0, 1],
  });
  // The id is compared along with the status, so that a failure names the one that got through.
  for (const id of ["../../../../tmp/x", "", `${ID}0`, ID.toUpperCase()]) {
    const answer = await client.send("POST", "/upload/chunk/", chunkForm(0, {}, id), anna.access);
    expect([id, answer.status]).toEqual([id, 400]);
  }
  // Piece 0 of 3 has to be full, 4 MiB; these four bytes are refused on arrival, though the index
  // and the id are right.
  const cutShort = chunkForm(0, {});
  cutShort.set("chunk", new Blob(["half"]), "part");
  expect((await client.send("POST", "/upload/chunk/", cutShort, anna.access)).status).toBe(400);
});

test("a picture comes back with its size, a preview and the type of its bytes", async () => {
  const client = await startTestService();
  const anna = await client.join("anna");
  const png = new Uint8Array(gradientPng(300, 200, Buffer.from("x")));
  // Name and type both mislead. The folders are dropped from the name, and the type served later
  // follows the PNG bytes, neither `.txt` nor `text/html`.
  const picture = new File([png], "C:\\photos\\cat.txt", { type: "text/html" });
  const record = (await client.send("POST", "/upload/", fileForm(picture, { local: "1" }), anna.access)).body;
  expect(record).toMatchObject({ file_name: "cat.txt", file_size: png.length, width: 300, height: 200 });
  expect(record.preview).toMatch(/^data:image\/png;base64,/);
  expect(record.file_preview).toBe(record.preview);
  // With `local` the address is a path to put after an origin, and it opens without a signature.
  const answer = await fetch(client.service.origins[4] + record.file_url);
  expect(answer.headers.get("content-type")).toBe("image/png");
  expect(answer.headers.get("access-control-allow-origin")).toBe("*");
  expect(answer.headers.get("x-content-type-options")).toBe("nosniff");
  // Served as plain text, an uploaded page is shown as its markup, and its script doesn't run in
  // the service's origin.
  const page = new File(["<html><script>alert(1)</script>"], "page.html", { type: "text/html" });
  const { file_url } = (await client.send("POST", "/upload/", fileForm(page, { local: "1" }), anna.access))
    .body;
  expect((await fetch(client.service.origins[0] + file_url)).headers.get("content-type")).toMatch(
    /^text\/plain/,
  );
});

test("a file that isn't open needs an address signed for somebody who may see it", async () => {
  const client = await startTestService();
  const anna = await client.join("anna");
  const boris = await client.join("boris");
  const upload = fileForm(new File(["0123456789"], "digits.txt"));
  const { file_url } = (await client.send("POST", "/upload/", upload, anna.access)).body;
  const key = file_url.replace("s3://", "");
  const sign = (token: string) => client.send("GET", `/media/sign/?key=${key}`, undefined, token);

  expect((await sign(boris.access)).status).toBe(404);
  client.service.service.allowMedia((userId, asked) => userId === boris.id && asked === key);
  expect((await sign(boris.access)).status).toBe(200);

  const url = await signedUrl(client, file_url, anna);
  expect(Number(new URL(url).searchParams.get("expires")) - Date.now()).toBeGreaterThan(50 * 60_000);
  const status = async (address: string) => (await fetch(address)).status;
  expect(await status(url)).toBe(200);
  // Three addresses that must fail: one without its query, one whose expiry was moved after
  // signing, and one signed properly for a time that has just passed.
  expect(await status(url.replace(/\?.*/, ""))).toBe(403);
  expect(await status(url.replace(/expires=\d/, "expires=9"))).toBe(403);
  expect(await status(client.service.service.files.sign(key, Date.now() - 1))).toBe(403);
  expect(client.service.service.signMedia(key)).toBe(client.service.service.signMedia(`s3://${key}`));

  // Both ends of a range count, so 2-4 is three bytes; `-2` means the last two, and an end beyond
  // the file is shortened. The ten bytes have places 0 to 9, so a start at 10 gives 416. An
  // unknown unit is ignored, and the whole file comes with 200.
  const ranges: Array<[string, number, string]> = [
    ["bytes=2-4", 206, "234"],
    ["bytes=7-", 206, "789"],
    ["bytes=-2", 206, "89"],
    ["bytes=8-99", 206, "89"],
    ["bytes=10-", 416, ""],
    ["lines=1-2", 200, "0123456789"],
  ];
  for (const [range, expected, text] of ranges) {
    const answer = await fetch(url, { headers: { Range: range } });
    expect([range, answer.status, await answer.text()]).toEqual([range, expected, text]);
  }
});

test("refuses what is too large, and pictures that are none", async () => {
  const client = await startTestService({ settings: { uploadLimit: 1000 } });
  const anna = await client.join("anna");
  const text = (size: number) => fileForm(new File(["x".repeat(size)], "a.txt"));
  expect((await client.send("POST", "/upload/", text(1001), anna.access)).status).toBe(413);
  expect((await client.send("POST", "/upload/", text(200_000), anna.access)).status).toBe(413);
  // Ten bytes are well within the limit, so the 400 is about their not being a picture.
  expect((await client.send("POST", "/avatar/upload/", text(10), anna.access)).status).toBe(400);
  expect((await client.send("POST", "/upload/", text(10))).status).toBe(401);
  const avatar = fileForm(new File([new Uint8Array(gradientPng(8, 8, Buffer.from("a")))], "me.png"));
  const { avatar_url } = (await client.send("POST", "/avatar/upload/", avatar, anna.access)).body;
  // The upload alone changes the profile; no second request sets the address.
  const me = (await client.send("GET", "/profiles/current/", undefined, anna.access)).body;
  expect(me.avatar_url).toBe(avatar_url);
});
