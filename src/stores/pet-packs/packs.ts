import type { PetSex, PetSpecies } from "@/server/api/records";
import {
  filterPetLayers,
  ownEntry,
  type PetAnimationData,
  recolorPetAnimation,
  resolvePetAccessories,
} from "./looks";
import type { PetPack, PetPose } from "./records";

/** In the catalogue's order. */
export const PET_SPECIES: readonly PetSpecies[] = ["cat", "kitty", "rabbit", "bunny", "dog", "frog"];

/** Loads each thing once for all callers; after a failure the next caller tries again. */
class Shared<T> {
  #tasks = new Map<string, Promise<T>>();

  get(key: string, start: () => Promise<T>): Promise<T> {
    const known = this.#tasks.get(key);
    if (known) return known;
    const task = start();
    this.#tasks.set(key, task);
    task.catch(() => this.#tasks.delete(key));
    return task;
  }
}

const packs = new Shared<PetPack>();
const loaded = new Map<string, PetPack>();
const files = new Shared<PetAnimationData>();
const prepared = new Shared<PetAnimationData>();

async function readFile(path: string, name: string): Promise<unknown> {
  const response = await fetch(path);
  if (!response.ok) throw new Error(`pet ${name}: ${response.status}`);
  return response.json();
}

export function loadPetPack(species: string): Promise<PetPack> {
  return packs.get(species, async () => {
    const response = await fetch(`/pets/${encodeURIComponent(species)}/manifest.json`);
    if (!response.ok) throw new Error(`pet pack ${species}: ${response.status}`);
    const pack = (await response.json()) as PetPack;
    loaded.set(species, pack);
    return pack;
  });
}

/** The pack when it is here already: for the first paint. */
export const getLoadedPetPack = (species: string | undefined): PetPack | null =>
  loaded.get(species ?? "") ?? null;

export interface PetLook {
  coat?: string;
  sex?: PetSex | "";
  acc?: readonly string[] | null;
}

export interface LoadedPose {
  /** The same object for everybody who shows this pet in this pose. The player may write into it. */
  data: PetAnimationData;
  pose: PetPose;
  pack: PetPack;
}

/** One pose of one particular pet, ready for the player. A pose that the species doesn't know is "sit". */
export async function loadPetPose(
  species: string,
  poseName: string,
  { coat, sex: given, acc }: PetLook = {},
): Promise<LoadedPose> {
  const pack = await loadPetPack(species);
  const pose = ownEntry(pack.poses, poseName) ?? pack.poses.sit;
  if (!pose) throw new Error(`pet ${species}: no pose`);
  const sex = given || "m";
  const file = pose.files?.[sex] ?? pose.file;
  const path = `${species}/${file}`;
  const hasCoat = Boolean(coat && coat !== pack.defaultCoat && ownEntry(pack.coats, coat));
  const worn = resolvePetAccessories(pack, { sex, acc });
  const isLayered = (pack.format ?? 1) >= 2;
  const key = [path, hasCoat ? coat : "", ...(isLayered ? [sex, ...worn] : [])].join("|");
  const data = await prepared.get(key, async () => {
    const query = pack.rev ? `?r=${pack.rev}` : "";
    const read = () => readFile(`/pets/${path}${query}`, path) as Promise<PetAnimationData>;
    const drawn = await files.get(path, read);
    // a copy in any case: the player writes into what it gets
    const dressed = isLayered ? filterPetLayers(drawn, worn, sex) : structuredClone(drawn);
    return hasCoat && coat ? recolorPetAnimation(dressed, pack, coat) : dressed;
  });
  return { data, pose, pack };
}
