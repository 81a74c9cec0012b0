export type PetSpecies = "cat" | "kitty" | "rabbit" | "bunny" | "dog" | "frog";
export type PetSex = "m" | "f";
export type PetMood = "happy" | "content" | "bored" | "hungry" | "lonely" | "sad" | "sick" | "overfed";
export type PetCareAction = "feed" | "pet";

/** A pet as one reader sees it: where it is and when they may care for it again differ by reader. */
export interface Pet {
  id: string;
  /** Empty until its owner has named it. */
  name: string;
  species: PetSpecies;
  /** Empty counts as "m". */
  sex: PetSex | "";
  /** One of its species' coats; empty for the usual one. */
  color: string;
  /** Null for what its species and sex usually wear. */
  accessories: string[] | null;
  mood: PetMood;
  /** How well it is, percent. */
  level: number;
  can_care: boolean;
  next_care_at: string | null;
  /** Who has cared for it today. */
  today: Array<{ who: { id: string; username: string; avatar_url?: string | null }; at: string }>;
  chat: { title: string } | null;
  /** It is in a chat exactly when this is set. */
  chat_id: string | null;
  owner_id: string;
  owner?: { username: string };
}

/** What its owner can change; a chat's id calls it there, null sends it home. */
export type PetChanges = Partial<Pick<Pet, "name" | "sex" | "color" | "accessories" | "species" | "chat_id">>;

export interface PetCareResult {
  pet: Pet;
  /** The carer's score, and by how much it rose. */
  vibe: number;
  vibe_gain: number;
}
