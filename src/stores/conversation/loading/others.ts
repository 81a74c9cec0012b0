import type { Message } from "@/server/api/records";
import { isUserBlocked } from "@/stores/blocked";
import { ownProfile } from "@/stores/profile";
import { authorOf } from "../previews";

/** Whether somebody else wrote the message. Service lines have no author. */
export const isFromOthers = (message: Message): boolean =>
  ![undefined, ownProfile.get()?.id ?? ""].includes(authorOf(message));

/** Nothing of blocked people is shown, so nothing of theirs counts or sounds either. */
export const isHeard = (message: Message): boolean =>
  isFromOthers(message) && !isUserBlocked(authorOf(message));
