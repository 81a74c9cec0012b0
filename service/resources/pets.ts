/*
 * Lets people adopt a pet, change its looks, take it into a chat, care for it and send it home.
 * The handlers check the request and the caller's rights, then hand the change to the shared pet
 * functions, and answer with the pet as the caller may see it. Refusals are thrown, so a request
 * that fails a check stops before anything is stored. Two service events keep pets in step with
 * their owners: leaving a chat sends the pet home, and deleting the account deletes the pet.
 */
import { randomUUID } from "node:crypto";
import type { PetSex, PetSpecies } from "@/server/api/records";
import { isFeed, type Room, roomOf, rooms } from "../chatting/rooms";
import { type Api, bodyOf, callerOf, Refusal, refuse, type Service, textOf } from "../context";
import {
  changePet,
  choicesOf,
  deletePet,
  type KeptPet,
  maySendHome,
  nextCareOf,
  petFor,
  petLimitOf,
  petOf,
  petsIn,
  petsOf,
  SPECIES,
  tellOwner,
} from "../pets";
import { accountOf } from "../profiles";
import { changeVibe } from "./vibe-history";

const LONGEST_NAME = 40;
/** Older ones change neither a mood nor who may care again. */
const KEPT_CARES = 50;
const CARE_GAIN = 1;

const isSpecies = (value: unknown): value is PetSpecies => SPECIES.includes(value as PetSpecies);

/** The pets that people take home, call into their chats and care for. */
export function pets(api: Api, service: Service): void {
  const ownPet = (userId: string): KeptPet => petOf(service, userId) ?? refuse(404, "У вас нет питомца");

  api.get("/pets/of/:id/", (c) => {
    const { userId } = callerOf(c);
    // Somebody without a pet is a normal answer, pet: null, unlike the routes for one's own pet,
    // which refuse with 404.
    const pet = petOf(service, c.req.param("id"));
    return c.json({ pet: pet ? petFor(service, pet, userId) : null });
  });

  api.get("/pets/here/", (c) => {
    const { userId } = callerOf(c);
    // Pets at home, and pets whose chat no longer exists, have no room here and are left out. The
    // rest show up if the caller is a member of that room.
    const here = petsOf(service).filter(({ chat_id }) => {
      const room = chat_id ? rooms(service).get(chat_id) : undefined;
      return room !== undefined && Object.hasOwn(room.members, userId);
    });
    return c.json({ pets: here.map((pet) => petFor(service, pet, userId)) });
  });

  api.post("/pets/grant/", async (c) => {
    const { userId } = callerOf(c);
    const { profile_id, species } = await bodyOf(c);
    if (String(profile_id) !== userId) refuse(403, "Завести питомца можно только себе");
    if (!isSpecies(species)) return refuse(400, "Таких питомцев не бывает");
    const now = service.now();
    // One pet per person: a repeated grant returns the existing pet unchanged, whatever species it
    // asks for. The new pet's empty name and colour mean that none is chosen yet.
    const pet =
      petOf(service, userId) ??
      petsOf(service).put({
        id: randomUUID(),
        owner: userId,
        name: "",
        species,
        sex: "m",
        color: "",
        accessories: null,
        chat_id: null,
        moved_at: now,
        created_at: now,
        cares: [],
      });
    return c.json({ pet: petFor(service, pet, userId) });
  });

  api.patch("/pets/mine/", async (c) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    // The pet is read after the body has been awaited. From here to changePet nothing waits, so no
    // other request can slip a change in between.
    const pet = ownPet(userId);
    const changes = looksIn(body, pet);
    // A missing chat_id leaves the pet where it is, while null or an empty string sends it home.
    // openTo may throw, and as the looks are not stored yet, a full chat also discards a new name
    // sent along.
    if (Object.hasOwn(body, "chat_id")) {
      changes.chat_id = body.chat_id ? openTo(pet, roomOf(service, userId, String(body.chat_id))).id : null;
    }
    return c.json({ pet: petFor(service, changePet(service, pet, changes), userId) });
  });

  api.delete("/pets/mine/", (c) => {
    deletePet(service, ownPet(callerOf(c).userId));
    return c.json({});
  });

  api.post("/pets/:id/care/", async (c) => {
    const { userId } = callerOf(c);
    const action = textOf(await bodyOf(c), "action");
    if (action !== "feed" && action !== "pet") return refuse(400, "Питомца можно погладить или покормить");
    const pet = petsOf(service).get(c.req.param("id")) ?? refuse(404, "Такого питомца нет");
    // Empty when this person may care now; otherwise it is the time to wait for, which the refusal
    // passes on with the pet.
    const next_care_at = nextCareOf(pet, userId);
    if (next_care_at) {
      throw new Refusal(409, {
        error: "Сегодня вы уже ухаживали за этим питомцем",
        pet: petFor(service, pet, userId),
        next_care_at,
      });
    }
    const care = { by: userId, action, at: new Date().toISOString() } as const;
    // The newest care goes last and the cut keeps the end of the list, so the 51st entry pushes
    // out the oldest.
    const changed = changePet(service, pet, { cares: [...pet.cares, care].slice(-KEPT_CARES) });
    // The point goes to the one who cares, not to the owner. Caring for one's own pet records
    // nobody in `by`, and a pet without a name adds no `pet` field, since spreading an empty
    // string adds nothing.
    changeVibe(service, userId, {
      kind: "pet_care",
      by: pet.owner === userId ? null : pet.owner,
      points: CARE_GAIN,
      action,
      ...(pet.name && { pet: pet.name }),
    });
    tellOwner(service, changed, { action, by: userId });
    const { vibe = 0 } = accountOf(service, callerOf(c)).profile;
    return c.json({ pet: petFor(service, changed, userId), vibe, vibe_gain: CARE_GAIN });
  });

  api.post("/pets/:id/home/", (c) => {
    const { userId } = callerOf(c);
    const pet = petsOf(service).get(c.req.param("id")) ?? refuse(404, "Такого питомца нет");
    if (!maySendHome(service, pet, userId)) refuse(403, "Отправить домой можно только своего питомца");
    // Looked up before the change, which clears chat_id; afterwards there would be no telling
    // which chat the pet was sent home from. A pet already at home causes no notice.
    const room = pet.chat_id ? rooms(service).get(pet.chat_id) : undefined;
    const changed = changePet(service, pet, { chat_id: null });
    if (room) tellOwner(service, changed, { action: "home", by: userId, reason: "admin", room });
    return c.json({ pet: petFor(service, changed, userId) });
  });

  /** The chat, when the pet may come in. */
  function openTo(pet: KeptPet, room: Room): Room {
    if (isFeed(room) || room.pending_for) refuse(400, "Сюда питомца не позвать");
    const limit = petLimitOf(room);
    // The pet itself is not counted, so one that is already inside can be called in again when the
    // chat is full: with a limit of 2 and one other pet, 1 < 2 holds.
    const others = petsIn(service, room.id).filter(({ id }) => id !== pet.id);
    if (others.length < limit) return room;
    throw new Refusal(409, {
      error: "Мест для питомцев нет",
      code: "pets_full",
      limit,
      pets: others.map((other) => petFor(service, other, pet.owner)),
    });
  }

  // Handles those leaving together, and moves just the pets that are in this very chat, so a pet
  // visiting elsewhere stays there.
  service.on("membersGone", (chatId, userIds) => {
    for (const pet of petsIn(service, chatId)) {
      if (userIds.includes(pet.owner)) changePet(service, pet, { chat_id: null });
    }
  });
  service.on("accountDeleted", (userId) => {
    const pet = petOf(service, userId);
    if (pet) deletePet(service, pet);
  });
}

/** What the request says of the pet's looks, as its species knows them. */
function looksIn(body: Record<string, unknown>, pet: KeptPet): Partial<KeptPet> {
  // A field counts as sent if the body has it as its own key, so absent fields stay out of the
  // changes and keep their stored values.
  const has = (key: string) => Object.hasOwn(body, key);
  const changes: Partial<KeptPet> = {};
  if (has("name")) {
    const name = textOf(body, "name").trim();
    // The length is taken after trimming, so 40 characters with spaces around them pass and 41 do
    // not.
    if (!name || name.length > LONGEST_NAME) refuse(400, "Имя питомца — от 1 до 40 символов");
    changes.name = name;
  }
  if (has("species")) {
    const { species } = body;
    if (!isSpecies(species)) refuse(400, "Таких питомцев не бывает");
    // what one species wears another may not have
    if (species !== pet.species) Object.assign(changes, { species, color: "", accessories: null });
  }
  // This has to follow the species step: if the request changes a bunny into a frog and names a
  // colour, the colour is checked against the frog's coats. Later steps may also overwrite the
  // cleared colour and accessories.
  const { sexes, coats, accessories } = choicesOf(changes.species ?? pet.species);
  if (has("sex")) {
    if (!sexes.includes(String(body.sex))) refuse(400, "Такого пола у этого питомца не бывает");
    changes.sex = body.sex as PetSex;
  }
  if (has("color")) {
    const color = textOf(body, "color");
    // An empty string skips the check and takes the colour off. The own-key test keeps inherited
    // names such as "constructor" from passing as coats.
    if (color && !Object.hasOwn(coats, color)) refuse(400, "Такого окраса у этого питомца не бывает");
    changes.color = color;
  }
  if (has("accessories")) {
    const worn = body.accessories;
    const isKnown = (id: unknown) => typeof id === "string" && Object.hasOwn(accessories, id);
    // null takes everything off. A bare string fails the array test, and a single unknown item
    // refuses the whole list.
    if (worn !== null && !(Array.isArray(worn) && worn.every(isKnown))) {
      refuse(400, "Такого украшения у этого питомца нет");
    }
    // Duplicates are dropped in order of first appearance, so crown, crown is stored as one crown.
    changes.accessories = worn === null ? null : [...new Set(worn as string[])];
  }
  return changes;
}
