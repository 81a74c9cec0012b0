import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { type Api, callerOf, type Env, refuse, type Service } from "../context";
import { gradientPng } from "../pictures";
import { accountOf, changeOwn } from "../profiles";
import { fileOf, formOf } from "./uploads";

/** The address of an uploaded picture that everybody may see; anything else is refused. */
export async function keepPicture(service: Service, owner: string, picture: File): Promise<string> {
  const file = await service.files.saveBlob({ owner, name: picture.name, open: true }, picture);
  if (!file.type.startsWith("image/")) {
    service.files.remove(file.id);
    refuse(400, "Это не картинка");
  }
  return `/media/${file.id}`;
}

/**
 * The address of a picture that moves. Three files by one name: the video, its poster (the picture's address) and a
 * picture for where a video may not start by itself. Nothing here can turn one format into another, so a moving
 * picture stands in for itself, and a video gets a plain poster.
 */
async function keepAnimation(service: Service, owner: string, file: File): Promise<string> {
  const name = `${randomUUID()}.mp4`;
  const entry = { owner, name: file.name, open: true };
  const video = await service.files.saveBlob({ ...entry, id: name }, file);
  if (!/^(video|image)\//.test(video.type)) {
    service.files.remove(name);
    refuse(400, "Это не видео и не анимация");
  }
  const still = video.type.startsWith("image/")
    ? Buffer.from(await file.arrayBuffer())
    : gradientPng(256, 256, Buffer.from(name));
  await service.files.save({ ...entry, id: `${name}.jpg` }, [still]);
  await service.files.save({ ...entry, id: `${name}.webp` }, [still]);
  return `/media/${name}.jpg`;
}

const MOVES = /^(video\/|image\/gif$)/;

/** Pictures of people, groups and channels: plain paths that never run out. */
export function pictures(api: Api, service: Service): void {
  const keepImage = async (c: Context<Env>): Promise<string> => {
    const { userId } = callerOf(c);
    return keepPicture(service, userId, fileOf(await formOf(c, service), service));
  };

  api.post("/avatar/upload/", async (c) => {
    const { userId } = callerOf(c);
    const file = fileOf(await formOf(c, service), service);
    const keep = MOVES.test(file.type) ? keepAnimation : keepPicture;
    const avatar_url = await keep(service, userId, file);
    changeOwn(service, accountOf(service, callerOf(c)), { avatar_url });
    return c.json({ avatar_url });
  });

  api.post("/cover/upload/", async (c) => {
    const cover_url = await keepImage(c);
    changeOwn(service, accountOf(service, callerOf(c)), { cover_url });
    return c.json({ cover_url });
  });

  api.delete("/cover/upload/", (c) => {
    changeOwn(service, accountOf(service, callerOf(c)), { cover_url: null });
    return c.json({ cover_url: null });
  });

  api.post("/avatar/animated/", async (c) => {
    const { userId } = callerOf(c);
    const file = fileOf(await formOf(c, service), service);
    return c.json({ file_url: await keepAnimation(service, userId, file), file_name: file.name });
  });
}
