import { lazyPart } from "@/platform/lazy";
import type { PetCardProps } from "./PetCard";
import { PetPlace } from "./PetPlace";

/** Somebody's pet on their profile. */
export const PetCard = lazyPart<PetCardProps>(() => import("./PetCard"), PetPlace);
