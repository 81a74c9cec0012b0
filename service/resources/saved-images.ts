/*
 * Keeps pictures from chats in a person's profile, apart from the messages they came with, and
 * decides who may see them. A save goes from the message through the picture check to a row
 * holding the file's address, and that row then grants access to the file as well as a place in
 * the list. Lists, votes and media access share one visibility rule, so a change to it reaches all
 * three. Two collections hold the state: the kept pictures with their voters, and the pairs of
 * owner and viewer that count when visibility is "selected".
 */
import { randomUUID } from "node:crypto";
import type { SavedImage, SavedImagesReply } from "@/server/api/records";
import { personOf, profileOf } from "../chatting/people";
import { findMessage } from "../chatting/posting";
import { type Api, bodyOf, callerOf, Refusal, refuse, type Service, textOf } from "../context";
import { keyOf } from "../files";
import { accountsOf } from "../profiles";
import type { Collection } from "../store";
import { limitOf } from "./history";
import { changeVibe } from "./vibe-history";

/** A message as far as a picture in it can be kept. */
export interface KeptImage {
  file_url: string;
  file_name?: string | null;
}

interface Kept {
  id: string;
  owner: string;
  file_url: string;
  /**
   * Stays an empty string when the message gave no name.
   */
  file_name: string;
  /** Who raised vibe on it. */
  vibed_by: string[];
}

interface Viewer {
  /** `<owner>/<viewer>` */
  id: string;
  owner: string;
  viewer: string;
}

const imagesOf = (service: Service): Collection<Kept> => service.store.collection<Kept>("saved-images");

/**
 * Goes by the type recorded for the uploaded file, not by the name in the message; a file that
 * isn't found counts as no picture. As a type guard it also lets the message be handed to
 * keepImage, which needs a file_url that is a string.
 */
export function isPicture<M extends { file_url?: string | null }>(
  service: Service,
  message: M,
): message is M & KeptImage {
  const file = service.files.get(keyOf(message.file_url ?? "") ?? "");
  return file?.type.startsWith("image/") === true;
}

/**
 * Makes a new row with a fresh id on each call and doesn't look for an earlier one, so a caller
 * that wants no duplicates must search first, as the POST route does.
 */
export function keepImage(service: Service, owner: string, image: KeptImage, vibed_by: string[] = []): Kept {
  const { file_url, file_name } = image;
  return imagesOf(service).put({ id: randomUUID(), owner, file_url, file_name: file_name ?? "", vibed_by });
}

const viewersOf = (service: Service): Collection<Viewer> => service.store.collection<Viewer>("saved-viewers");

/** Puts somebody on the list of those to whom the owner shows kept pictures. */
export function letLook(service: Service, owner: string, viewer: string): void {
  // The id is built from the pair, so the same two people give the same id however often this is
  // called, and the visibility check can look it up directly.
  viewersOf(service).put({ id: `${owner}/${viewer}`, owner, viewer });
}

/** Pictures from chats that people keep in their profile; they outlive the messages they came with. */
export function savedImages(api: Api, service: Service): void {
  const images = imagesOf(service);
  const viewers = viewersOf(service);

  // The owner passes whatever the setting is, and a profile without a setting counts as "all".
  // "selected" needs a stored pair, and any other value, such as "none", shuts out everybody else.
  const mayLook = (userId: string, owner: string): boolean => {
    if (userId === owner) return true;
    const visibility = profileOf(service, owner)?.saved_visibility ?? "all";
    return (
      visibility === "all" || (visibility === "selected" && viewers.get(`${owner}/${userId}`) !== undefined)
    );
  };
  // Several people may have kept the same file; one row that the asker may look at is enough to
  // open it.
  service.allowMedia((userId, key) =>
    images.all().some(({ owner, file_url }) => keyOf(file_url) === key && mayLook(userId, owner)),
  );
  service.on("accountDeleted", (userId) => {
    // Pairs go in both directions: the lists the person made, and their place on the lists of
    // others.
    viewers.removeWhere(({ owner, viewer }) => owner === userId || viewer === userId);
    // the files of an account go with it, whoever keeps them
    images.removeWhere(
      ({ owner, file_url }) => owner === userId || service.files.get(keyOf(file_url) ?? "")?.owner === userId,
    );
    // Runs after the removals, so it touches just the rows that stay. The number of vibes is the
    // length of this list, so taking out the voter lowers it.
    for (const { id, vibed_by } of images.filter(({ vibed_by }) => vibed_by.includes(userId))) {
      images.patch(id, { vibed_by: vibed_by.filter((voter) => voter !== userId) });
    }
  });

  // The reply gives the number of voters and whether the caller is among them, but not who they
  // are.
  const shown = ({ id, file_url, file_name, vibed_by }: Kept, userId: string): SavedImage => ({
    id,
    file_url,
    file_name,
    vibes: vibed_by.length,
    vibed: vibed_by.includes(userId),
  });

  api.get("/saved-images/", (c) => {
    const { userId } = callerOf(c);
    const { profile = userId, limit } = c.req.query();
    // Somebody who may not look gets an empty list with count 0 rather than a refusal.
    const kept = mayLook(userId, profile) ? images.filter(({ owner }) => owner === profile).reverse() : [];
    // Both bounds are the full length, and the count in the reply is taken before the cut: with 5
    // pictures and a limit of 2 it says 5 beside 2 items.
    const most = limitOf(limit, { usual: kept.length, most: kept.length });
    const items = kept.slice(0, most).map((image) => shown(image, userId));
    return c.json({ count: kept.length, items } satisfies SavedImagesReply);
  });

  api.post("/saved-images/", async (c) => {
    const { userId } = callerOf(c);
    const { room, message } = findMessage(service, userId, textOf(await bodyOf(c), "message_id"));
    if (room.kind === "secret") refuse(400, "Из секретного чата фото не сохранить");
    if (!isPicture(service, message)) refuse(400, "Это не картинка");
    // Sameness is judged by the file's address, not by the message, so one file that arrives in
    // two messages is kept once.
    const known = images.find(({ owner, file_url }) => owner === userId && file_url === message.file_url);
    return known
      ? c.json(shown(known, userId))
      : c.json(shown(keepImage(service, userId, message), userId), 201);
  });

  api.delete("/saved-images/:id/", (c) => {
    const { userId } = callerOf(c);
    const image = images.get(c.req.param("id"));
    // An unknown id gives undefined here, which never equals the caller's id, so missing and
    // foreign pictures end in the same 404.
    if (image?.owner !== userId) refuse(404, "Такого фото нет");
    images.remove(image.id);
    return c.body(null, 204);
  });

  api.post("/saved-images/:id/vibe/", (c) => {
    const { userId } = callerOf(c);
    const image = images.get(c.req.param("id"));
    if (!image || !mayLook(userId, image.owner)) refuse(404, "Такого фото нет");
    if (image.owner === userId) refuse(400, "За своё фото вайб не поднять");
    // Counted before the patch, hence the plus one in the reply: with 2 earlier voters it answers
    // 3.
    const vibes = image.vibed_by.length;
    if (image.vibed_by.includes(userId)) {
      // Thrown directly instead of through refuse, because the body also has to carry the present
      // state of the vote.
      throw new Refusal(409, { error: "Вы уже подняли вайб за это фото", vibed: true, vibes });
    }
    images.patch(image.id, { vibed_by: [...image.vibed_by, userId] });
    changeVibe(service, image.owner, { kind: "saved", by: userId, points: 1, image: image.file_url });
    return c.json({ vibed: true, vibes: vibes + 1 });
  });

  api.get("/saved-viewers/", (c) => {
    const { userId } = callerOf(c);
    const people = viewers
      .filter(({ owner }) => owner === userId)
      .flatMap(({ viewer }) => {
        const account = accountsOf(service).get(viewer);
        // A viewer whose account can't be found is left out instead of breaking the list.
        return account ? [personOf(service, account)] : [];
      });
    return c.json({ viewers: people });
  });

  api.post("/saved-viewers/", async (c) => {
    const { userId } = callerOf(c);
    const viewer = textOf(await bodyOf(c), "profile_id");
    if (viewer === userId || !accountsOf(service).get(viewer)) refuse(404, "Такого человека нет");
    letLook(service, userId, viewer);
    return c.json({}, 201);
  });

  api.delete("/saved-viewers/", async (c) => {
    const { userId } = callerOf(c);
    // The id begins with the caller's own, so nobody can take a viewer off another person's list.
    viewers.remove(`${userId}/${textOf(await bodyOf(c), "profile_id")}`);
    return c.body(null, 204);
  });
}
