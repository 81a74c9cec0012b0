import type { Message } from "@/server/api/records";
import { isUserBlocked } from "@/stores/blocked";
import { ownProfile } from "@/stores/profile";
import { authorOf } from "../previews";

/** Service lines are from nobody. */
export const isFromOthers = (message: Message): boolean =>
  ![undefined, ownProfile.get()?.id ?? ""].includes(authorOf(message));

/** Nothing of blocked people is shown, so nothing of theirs counts or sounds either. */
export const isHeard = (message: Message): boolean =>
  isFromOthers(message) && !isUserBlocked(authorOf(message));
