/*
 * Tries the wallpaper routes with two people in a direct chat: what one uploads the other must be
 * able to load, and requests with a wrong scope must be refused.
 */
import { expect, it } from "vitest";
import { meet } from "./chat-people";

/**
 * Just enough bytes for the service to take it for a video.
 */
const film = Buffer.concat([Buffer.from("\x1a\x45\xdf\xa3", "latin1"), Buffer.from("V_VP9")]);

function form(scope: string, content: Buffer): FormData {
  const fields = new FormData();
  // The blob names no type, so the service has to settle it by itself.
  fields.set("file", new Blob([new Uint8Array(content)]), "обои.webm");
  fields.set("scope", scope);
  return fields;
}

it("gives a video still frames that the others may load", async () => {
  const [anna, mark] = await meet("anna", "mark");
  const id = await anna.openDirect(mark);
  await anna.call("POST", `/chats/${id}/wallpaper/`, form("chat", film));
  const { wallpaper } = await mark.call("GET", `/chats/${id}/`);
  expect(wallpaper.kind).toBe("video");
  for (const key of [wallpaper.url, wallpaper.poster, wallpaper.anim]) {
    // Signing wants the bare key, without the scheme that the wallpaper's addresses carry.
    const { url } = await mark.call("GET", `/media/sign/?key=${key.replace("s3://", "")}`);
    expect((await fetch(url)).status).toBe(200);
  }
});

it("hides a wallpaper only for oneself, and knows whom a new one is for", async () => {
  const [anna, mark] = await meet("anna", "mark");
  const id = await anna.openDirect(mark);
  expect(await anna.refusal("DELETE", `/chats/${id}/wallpaper/?scope=chat&hide=1`)).toBe(400);
  expect(await anna.refusal("POST", `/chats/${id}/wallpaper/`, form("all", film))).toBe(400);
  // Neither refused request may have left a wallpaper behind.
  expect(await mark.chat(id)).toMatchObject({ wallpaper: null, my_wallpaper: null });
});
