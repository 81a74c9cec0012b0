/*
 * Lists the pets that are in a chat, each with its owner's name and, for those who may change the
 * group, a button that sends it home. The button asks the server and puts the returned pet into
 * the pets store, so this code keeps no list of its own. Without pets it renders nothing.
 */
import { Button, SettingsRow } from "@/components/kit";
import { PetAnimation } from "@/components/pets/view";
import { petAmongOthers } from "@/components/pets/walking";
import { useT } from "@/platform/i18n";
import { toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { ChatParticipant, Pet } from "@/server/api/records";
import { upsertPet, usePetsInChat } from "@/stores/pets";

/**
 * Catches its own failures, which lets the button start it without awaiting it. When the request
 * fails, the store is left as it was.
 */
async function sendHome({ id }: Pet): Promise<void> {
  try {
    upsertPet(await api.sendPetHome(id));
  } catch (error) {
    toastFailure(error, "Не получилось");
  }
}

interface PetsHereProps {
  chatId: string;
  people: readonly Pick<ChatParticipant, "id" | "username">[];
  mayChange: boolean;
}

/** The pets that walk in the group now. */
export function PetsHere({ chatId, people, mayChange }: PetsHereProps) {
  const t = useT();
  return usePetsInChat(chatId).map((pet) => {
    // Both ids are compared as strings, so 7 and "7" match. An owner who isn't among the people
    // gives undefined, which the label filters out together with the separator.
    const owner = people.find(({ id }) => String(id) === String(pet.owner_id))?.username;
    return (
      <SettingsRow
        key={pet.id}
        leading={
          <PetAnimation
            species={pet.species}
            pose="sit"
            coat={pet.color}
            sex={pet.sex}
            acc={pet.accessories}
            scale={0.19}
            paused
            className="-my-1 shrink-0"
          />
        }
        label={[petAmongOthers(pet), owner].filter(Boolean).join(" · ")}
        trailing={
          mayChange && (
            <Button size="small" variant="secondary" onClick={() => void sendHome(pet)}>
              {t("Домой")}
            </Button>
          )
        }
      />
    );
  });
}
