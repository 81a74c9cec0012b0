/*
 * Moves the user's pet into a chat or out of it through the server, and tells the outcome in a
 * toast. The pet that the server sends back goes into the store; the one passed in is only read.
 * When the chat is full, the toast names the pets already there.
 */
import { translate } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { Pet } from "@/server/api/records";
import { ApiError } from "@/server/http";
import { upsertPet } from "@/stores/pets";

type Form = Record<"m" | "f", string>;
const CAME: Form = { m: "{name} пришёл в чат", f: "{name} пришла в чат" };
const WENT: Form = { m: "{name} ушёл домой", f: "{name} ушла домой" };

/** What a pet is called among others: one without a name by its owner. */
export const petAmongOthers = ({ name, owner }: Partial<Pet>): string =>
  name || translate("питомец {owner}", { owner: owner?.username ?? "" });

/** Calls the user's pet into a chat, or sends it home from there. */
export async function togglePetInChat(own: Pet, chatId: string): Promise<void> {
  // Read once, before the request: it decides both what is asked and which phrase follows.
  const isHere = own.chat_id === chatId;
  const name = own.name || translate("Питомец");
  try {
    upsertPet(await api.updateMyPet({ chat_id: isHere ? null : chatId }));
    // Any sex but "f" takes the "m" phrase.
    toast.success(translate((isHere ? WENT : CAME)[own.sex === "f" ? "f" : "m"], { name }));
  } catch (error) {
    if (!(error instanceof ApiError) || error.code !== "pets_full")
      return toastFailure(error, "Не получилось");
    // Without a usable limit both numbers become 0; a limit of 4 gives "4 из 4".
    const n = Number(error.limit) || 0;
    const here = Array.isArray(error.pets) ? (error.pets as Array<Partial<Pet>>) : [];
    toast.error(translate("Мест для питомцев нет — {n} из {n}", { n }), {
      ...(here.length > 0 && { description: here.map(petAmongOthers).join(", ") }),
    });
  }
}
