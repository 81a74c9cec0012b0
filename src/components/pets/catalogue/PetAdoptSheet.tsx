/*
 * Lets the user try a sex and a coat on one species, then hands the choice to `adopt`, which
 * grants a pet first if there is none. The choice is local state, set up once when the sheet
 * mounts, so a `pet` that arrives later doesn't reset what was picked. `onChosen` runs only after
 * the server has answered; a failure shows a toast and leaves the sheet open.
 */
import { Check } from "lucide-react";
import { useState } from "react";
import { Button, Sheet, useOwnClose } from "@/components/kit";
import { CoatSwatches, PetStage, SexSwitch } from "@/components/pets/view";
import { currentLanguage, translate, useT } from "@/platform/i18n";
import { toastFailure } from "@/platform/toast";
import type { Pet, PetSex } from "@/server/api/records";
import { localText, type PetPack, petDefaultName } from "@/stores/pet-packs";
import { ownProfile } from "@/stores/profile";
import { adopt } from "./adopting";

interface PetAdoptSheetProps {
  pack: PetPack;
  /** The user's; undefined while the server hasn't told. */
  pet: Pet | null | undefined;
  onClose: () => void;
  onChosen: (pet: Pet) => void;
}

/** Tries a sex and a coat on a species, and takes the pet home. */
export default function PetAdoptSheet({ pack, pet, onClose, onChosen }: PetAdoptSheetProps) {
  const t = useT();
  const language = currentLanguage();
  const { species, sexes: drawn, coats, defaultCoat } = pack;
  // A pack that lists no sexes counts as having only "m", which also hides the switch.
  const sexes: readonly PetSex[] = drawn?.length ? drawn : ["m"];
  // Null for a pet of another species, whose sex and coat are then not carried over.
  const same = pet?.species === species ? pet : null;
  // Looked up in `sexes` rather than taken from the pet: an "f" whose pack draws only "m" starts
  // as "m".
  const [sex, setSex] = useState(() => sexes.find((one) => one === same?.sex) ?? sexes[0]!);
  // `||` lets an empty colour fall through as well: first the pet's coat, then the pack's default,
  // then the first one listed, and "" for a pack without coats.
  const [coat, setCoat] = useState(() => same?.color || defaultCoat || Object.keys(coats)[0] || "");
  const [isBusy, setBusy] = useState(false);
  const close = useOwnClose(onClose);
  const speciesName = localText(pack.name, language) ?? "";

  const confirm = async () => {
    setBusy(true);
    try {
      // Read at the moment of the tap. Without a profile the throw lands in the catch below, so
      // the user gets a toast and the button is freed.
      const userId = ownProfile.get()?.id;
      if (!userId) throw new Error(translate("Не получилось"));
      // `pet` is passed on even when undefined, since `adopt` tells "not known yet" from null,
      // "has none".
      onChosen(await adopt(userId, pet, { species, sex, color: coat }));
    } catch (error) {
      toastFailure(error, "Не удалось сохранить");
    } finally {
      setBusy(false);
    }
  };

  return (
    <Sheet title={speciesName} onClose={close}>
      <div className="grid justify-items-center gap-2 text-center">
        <div className="grid w-full place-items-center rounded-card bg-pet/12 pt-2 pb-3">
          <PetStage species={species} pose="purr" coat={coat} sex={sex} scale={0.72} />
        </div>
        <p className="text-small text-muted-foreground">
          {t("Зовут по умолчанию: {name}", { name: petDefaultName(pack, sex, language) ?? speciesName })}
        </p>
      </div>
      {sexes.length > 1 && <SexSwitch sexes={sexes} value={sex} onChange={setSex} />}
      {Object.keys(coats).length > 1 && (
        <div className="text-center">
          <CoatSwatches pack={pack} value={coat} onPick={setCoat} />
        </div>
      )}
      <Button busy={isBusy} onClick={() => void confirm()}>
        <Check size={18} />
        {t(same ? "Сохранить пол и окрас" : pet ? "Выбрать" : "Завести")}
      </Button>
    </Sheet>
  );
}
