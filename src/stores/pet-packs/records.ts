import type { Language } from "@/platform/languages";
import type { PetMood, PetSex, PetSpecies } from "@/server/api/records";

export type LocalText<Text = string> = Partial<Record<Language, Text>>;

export interface PetAccessory {
  name: LocalText;
  /** One accessory a slot. */
  slot: string;
  /** Who may wear it; missing for both. */
  sex?: PetSex[];
  /** Worn while the pet has no list of its own. */
  default?: boolean;
}

export interface PetCoat {
  name: LocalText;
  /** What replaces the palette's colours, by part; the others stay. */
  colors: Record<string, string>;
}

export interface PetPose {
  file: string;
  /** A file for a sex that is drawn otherwise. */
  files?: Partial<Record<PetSex, string>>;
  /** How fast it walks, px/s. */
  speed?: number;
}

/** What a pet does next, and where. */
export interface PetPoseChoice {
  pose: string;
  /** How long, seconds. */
  min: number;
  max: number;
  /** On whose messages. */
  target: "owner" | "other" | "any";
  /** Weight among the choices. */
  w: number;
}

export type PetSound = "synth:chatter" | "synth:purr" | "synth:croak" | "synth:pant";

/** All that is known of a species: its manifest. */
export interface PetPack {
  /** From 2 on the layers of accessories and sexes are named. */
  format?: number;
  species: PetSpecies;
  /** Of the pose files. */
  rev?: number;
  name: LocalText;
  defaultName: LocalText;
  defaultNameBySex?: { f?: LocalText };
  sexes?: PetSex[];
  accessories?: Record<string, PetAccessory>;
  texts?: Record<string, LocalText<string | Partial<Record<PetSex, string>>>>;
  sounds?: { tap?: PetSound; purr?: PetSound };
  /** From the drawing's units to pixels. */
  scale: number;
  canvas: [width: number, height: number];
  /** The point on which the pet stands, in the drawing's units. */
  anchor: [x: number, y: number];
  /** The colour of each part in the pose files. */
  palette: Record<string, string>;
  /** Looks as the pose files are drawn. */
  defaultCoat: string;
  coats: Record<string, PetCoat>;
  poses: Record<string, PetPose>;
  /** What only this species does, by mood. */
  extras?: Partial<Record<PetMood, PetPoseChoice[]>>;
  /** The two parts that a coat's swatch shows. */
  swatch?: string[];
}
