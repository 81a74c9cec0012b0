/*
 * Checks how the size of a video is read from its header, first on bytes in memory: a recorded
 * WebM note, MP4 files built box by box, and damaged data. The last test takes the same recording
 * through the service, from the upload to messages in a chat, and opens the signed addresses that
 * come with them.
 */
import { readFileSync } from "node:fs";
import { expect, it } from "vitest";
import { startTestService } from "./test-service";
import { videoSizeOf } from "./videos";

const note = readFileSync(new URL("./sample/files/note-boris.webm", import.meta.url));

const sizeOf = (file: Buffer, type: string) =>
  videoSizeOf((from, length) => file.subarray(from, from + length), file.length, type);

/**
 * The length at the start counts the eight bytes of the head too, so a box without content, such
 * as `mdia` below, has a length of 8.
 */
function box(name: string, ...content: Buffer[]): Buffer {
  const body = Buffer.concat(content);
  const head = Buffer.alloc(8);
  head.writeUInt32BE(body.length + 8);
  head.write(name, 4, "latin1");
  return Buffer.concat([head, body]);
}

/** A track's header; `turn` is the first row of the matrix that turns the picture. */
function track(width: number, height: number, turn: [number, number]): Buffer {
  // The reader takes the last 44 bytes of this box, which begin at 84 - 44 = 40: the turn stands
  // at 40 and 44, the width at 76, the height at 80. All are in parts of 65,536, hence the shift
  // by 16.
  const header = Buffer.alloc(84);
  turn.forEach((value, i) => {
    header.writeInt32BE(value << 16, 40 + i * 4);
  });
  header.writeUInt32BE(width << 16, 76);
  header.writeUInt32BE(height << 16, 80);
  return box("trak", box("tkhd", header), box("mdia"));
}

it("reads how large a video is, wherever its header stands", () => {
  expect(sizeOf(note, "video/webm")).toEqual({ width: 240, height: 240 });
  // The sound comes first and has no size, so it must be passed over. `moov` stands behind 5000
  // bytes of `mdat`, which the reader has to skip by their length.
  const sound = track(0, 0, [1, 0]);
  const film = (...tracks: Buffer[]) =>
    Buffer.concat([
      box("ftyp", Buffer.from("isom")),
      box("mdat", Buffer.alloc(5000)),
      box("moov", ...tracks),
    ]);
  expect(sizeOf(film(sound, track(640, 360, [1, 0])), "video/mp4")).toEqual({ width: 640, height: 360 });
  // a phone held upright films lying down
  expect(sizeOf(film(track(1920, 1080, [0, 1])), "video/mp4")).toEqual({ width: 1080, height: 1920 });
});

it("takes damaged headers for what they are", () => {
  // A four-byte id and a length of all ones, which leaves the element open to the end of the file;
  // it is no segment, so no size is found.
  expect(sizeOf(Buffer.from("1a45dfa3ff", "hex"), "video/webm")).toBeNull();
  // No result is expected: whatever id or length the five zeros hit, the calls only have to
  // return, without an error or an endless loop.
  for (let cut = 0; cut < 400; cut += 7) {
    const damaged = Buffer.from(note.subarray(0, 2000));
    damaged.fill(0, cut, cut + 5);
    sizeOf(damaged, "video/webm");
    sizeOf(damaged, "video/mp4");
  }
  // A length of 0 means up to the end of `moov`, here 8 bytes, so the walk moves on and finds no
  // track.
  expect(sizeOf(box("moov", Buffer.from([0, 0, 0, 0, 0, 0, 0, 0])), "video/mp4")).toBeNull();
});

it("gives uploaded videos a size and a poster, and video notes a still picture", async () => {
  const at = await startTestService();
  const anna = await at.join("anna");
  const boris = await at.join("boris");
  const form = new FormData();
  form.set("file", new File([new Uint8Array(note)], "video.webm"));
  const { file_url, poster_url, ...video } = (await at.send("POST", "/upload/", form, anna.access)).body;
  expect(video).toMatchObject({ width: 240, height: 240 });

  const { id: chat } = (await at.send("POST", "/chats/", { participants: [boris.id] }, anna.access)).body;
  const send = async (body: object) =>
    (await at.send("POST", "/messages/", { chat, ...body }, anna.access)).body;
  const film = await send({ file_url, file_name: "video.webm", poster_url });
  const read = async (address: string) => fetch(address);
  // whoever sees the message sees its poster
  const sign = (key: string) =>
    at.send("GET", `/media/sign/?key=${key.replace("s3://", "")}`, undefined, boris.access);
  expect((await read((await sign(poster_url)).body.url)).headers.get("content-type")).toBe("image/png");
  expect((await send({ video_url: file_url, video_duration: 7 })).video_poster).toMatch(/^data:image\//);

  const address = film.signed[file_url];
  expect((await read(address)).status).toBe(200);
  // Addresses given out earlier stop working, but the file stays: Boris signs it anew and can open
  // it.
  at.service.expireMedia();
  expect((await read(address)).status).toBe(403);
  expect((await read((await sign(file_url)).body.url)).status).toBe(200);
  at.service.omitSigned();
  expect((await send({ file_url, file_name: "video.webm" })).signed).toBeUndefined();
});
