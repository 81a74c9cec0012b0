import { lazyScreen } from "@/components/kit";

/** The page /profile/pets. */
export const PetCatalog = lazyScreen(() => import("./PetCatalog"));
