/** Brings the keys of secret chats from one device of the user to another. */
import { lazyScreen } from "@/components/kit";

/** The pages /profile/secret-transfer and /kt/:id. */
export const ProfileSecretTransfer = lazyScreen(() => import("./ProfileSecretTransfer"));
