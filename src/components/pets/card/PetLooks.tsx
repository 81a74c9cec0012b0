/*
 * Lets the owner change the pet's sex, accessories and coat, and leads to the page for choosing
 * another kind. The present choices are derived from the pet and its pack on each render, and no
 * copy is kept here. A click sends only the changed fields through `ShownPet`, and a failure ends
 * in a toast. Without a pack, just the row for the kind remains.
 */
import type { ReactNode } from "react";
import { Chip, SettingsRow } from "@/components/kit";
import { CoatSwatches, SexSwitch } from "@/components/pets/view";
import { currentLanguage, translateInContext, useT } from "@/platform/i18n";
import { navigate } from "@/platform/links";
import { toastFailure } from "@/platform/toast";
import type { Pet, PetChanges } from "@/server/api/records";
import { localText, type PetPack, resolvePetAccessories } from "@/stores/pet-packs";
import type { ShownPet } from "./ShownPet";

const Choice = ({ label, children }: { label: string; children: ReactNode }) => (
  <div className="px-4 pt-4">
    <p className="pb-2 text-small font-medium text-muted-foreground">{label}</p>
    {children}
  </div>
);

interface PetLooksProps {
  pet: Pet;
  pack: PetPack | null;
  state: ShownPet;
}

/** What the pet looks like, which its owner decides. */
export function PetLooks({ pet, pack, state }: PetLooksProps) {
  const t = useT();
  const language = currentLanguage();
  // An unset sex counts as "m", both for the switch and for what can be worn.
  const sex = pet.sex || "m";
  // The pet's own colour comes first, then the pack's default, then an empty string while there is
  // no pack.
  const coat = pet.color || pack?.defaultCoat || "";
  const worn = pack ? resolvePetAccessories(pack, { sex, acc: pet.accessories }) : [];
  // An accessory that names no sex fits either; otherwise it must name the pet's.
  const wearable = Object.entries(pack?.accessories ?? {}).filter(
    ([, one]) => !one.sex || one.sex.includes(sex),
  );
  const restyle = (changes: PetChanges) =>
    void state.restyle(changes).catch((error: unknown) => toastFailure(error, "Не получилось"));
  // Builds the full new list, since `accessories` is sent whole. Taking something off just filters
  // it out.
  const toggle = (id: string) => {
    const slotOf = (one: string) => pack?.accessories?.[one]?.slot;
    // Putting something on first removes what sits in the same slot. With a hat on the head and a
    // scarf on the neck, choosing a crown for the head gives scarf and crown.
    const accessories = worn.includes(id)
      ? worn.filter((one) => one !== id)
      : [...worn.filter((one) => slotOf(one) !== slotOf(id)), id];
    restyle({ accessories });
  };
  // A choice of sex or coat appears only when the pack offers more than one, and clicking the
  // present value sends nothing. A change of sex also resets the accessories to null, as what is
  // worn may not fit the other sex.
  return (
    <>
      {pack?.sexes && pack.sexes.length > 1 && (
        <Choice label={t("Пол")}>
          <SexSwitch
            sexes={pack.sexes}
            value={sex}
            onChange={(next) => next !== sex && restyle({ sex: next, accessories: null })}
          />
        </Choice>
      )}
      {wearable.length > 0 && (
        <Choice label={t("Украшения")}>
          <div className="flex flex-wrap gap-2">
            {wearable.map(([id, { name: label }]) => (
              <Chip key={id} chosen={worn.includes(id)} onClick={() => toggle(id)}>
                {localText(label, language) ?? id}
              </Chip>
            ))}
          </div>
        </Choice>
      )}
      <div className="pt-3">
        <SettingsRow
          label={translateInContext("pet", "Вид")}
          value={localText(pack?.name, language)}
          onClick={() => navigate("/profile/pets")}
        />
      </div>
      {pack && Object.keys(pack.coats).length > 1 && (
        <Choice label={t("Окрас")}>
          <CoatSwatches pack={pack} value={coat} onPick={(color) => color !== coat && restyle({ color })} />
        </Choice>
      )}
    </>
  );
}
