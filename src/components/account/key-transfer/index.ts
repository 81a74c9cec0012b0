/** Brings the keys of secret chats from one device of the user to another. */
import { lazy } from "react";

/** The pages /profile/secret-transfer and /kt/:id. */
export const ProfileSecretTransfer = lazy(() => import("./ProfileSecretTransfer"));
