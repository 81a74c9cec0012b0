import { lazy } from "react";

/** The page /profile/pets. */
export const PetCatalog = lazy(() => import("./PetCatalog"));
