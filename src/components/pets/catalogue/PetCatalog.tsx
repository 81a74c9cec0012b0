/*
 * Shows a tile for each species and opens the adopting sheet over them once a species is tapped
 * and its pack is there. Packs arrive one by one and fill their tiles. The user's pet is read from
 * the cache until the server answers, then from that answer. A successful choice closes the sheet,
 * shows a toast and leaves the page.
 */
import { useEffect, useState } from "react";
import { Badge, classes, SettingsPage } from "@/components/kit";
import { PetAnimation } from "@/components/pets/view";
import { currentLanguage, translate, useT } from "@/platform/i18n";
import { leavePage } from "@/platform/links";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { Pet, PetSpecies } from "@/server/api/records";
import { getLoadedPetPack, loadPetPack, localText, PET_SPECIES, type PetPack } from "@/stores/pet-packs";
import { readPetCache, writePetCache } from "@/stores/pets";
import { useOwnProfile } from "@/stores/profile";
import PetAdoptSheet from "./PetAdoptSheet";

type Packs = Partial<Record<PetSpecies, PetPack>>;

/**
 * Builds a new object on each call, so that `setPacks` sees a change and draws again. Species that
 * aren't loaded yet get undefined.
 */
const loadedPacks = (): Packs =>
  Object.fromEntries(PET_SPECIES.map((species) => [species, getLoadedPetPack(species) ?? undefined]));

function usePacks(): Packs {
  const [packs, setPacks] = useState(loadedPacks);
  useEffect(() => {
    // Each pack is awaited on its own, so a slow or failed one holds back no other tile.
    for (const species of PET_SPECIES) {
      loadPetPack(species).then(
        () => setPacks(loadedPacks()),
        () => {}, // without its pack the tile keeps its placeholder
      );
    }
  }, []);
  return packs;
}

/** What the server says of the user's pet in this run: undefined until then. */
function useToldPet(userId: string | undefined) {
  const [told, setTold] = useState<Pet | null>();
  useEffect(() => {
    // The profile may not be known at first; the effect runs again when the id comes.
    if (!userId) return;
    let isWanted = true;
    api.getPetOf(userId).then(
      (pet) => {
        // Stored even if the page has been left meanwhile, because the answer still holds for this
        // `userId`. Only the state update is skipped then.
        writePetCache(userId, pet, true);
        if (isWanted) setTold(pet);
      },
      () => {},
    );
    return () => {
      isWanted = false;
    };
  }, [userId]);
  return told;
}

/**
 * Before its pack has come, a tile shows "…" and no number of coats, but can be tapped already.
 */
function Tile({
  species,
  pack,
  isOwn,
  isCovered,
  onClick,
}: {
  species: PetSpecies;
  pack: PetPack | undefined;
  isOwn: boolean;
  /** Another pet stands in front. */
  isCovered: boolean;
  onClick: () => void;
}) {
  const t = useT();
  return (
    <button
      type="button"
      onClick={onClick}
      className={classes(
        "press plate relative grid min-w-0 justify-items-center px-1 pt-2 pb-3 text-center",
        isOwn && "outline-2 -outline-offset-2 outline-primary",
      )}
    >
      <PetAnimation species={species} pose="sit" scale={0.38} paused={isCovered} className="max-w-full" />
      <span className="text-[length:min(var(--text-row),5.5vw)] font-semibold [overflow-wrap:anywhere]">
        {localText(pack?.name, currentLanguage()) ?? "…"}
      </span>
      {pack && (
        <span className="text-tiny text-muted-foreground">
          {t("Окрасов: {n}", { n: Object.keys(pack.coats).length })}
        </span>
      )}
      {isOwn && <Badge className="absolute -top-2.5 right-3">{t("Сейчас")}</Badge>}
    </button>
  );
}

/** All kinds of pets, to take one home or to change what the own one is. */
export default function PetCatalog() {
  const t = useT();
  const userId = useOwnProfile()?.id;
  const packs = usePacks();
  const told = useToldPet(userId);
  // Holds the species, not its pack: a tap on a tile that is still loading is remembered, and the
  // sheet opens when the pack arrives.
  const [chosen, setChosen] = useState<PetSpecies | null>(null);
  // The cache counts only while `told` is undefined. If the server says null, the result is null
  // even when a pet is still stored. After a failed request `told` stays undefined, so the stored
  // pet remains.
  const pet = told ?? (told === undefined && userId ? readPetCache(userId, true) : null);
  const chosenPack = chosen && packs[chosen];
  // Names the species from the pet that the server returned. The sheet is closed before the page
  // is left.
  const onChosen = ({ species }: Pet) => {
    setChosen(null);
    const name = localText(packs[species]?.name, currentLanguage()) ?? "";
    toast.success(translate("Теперь у вас {name}", { name }));
    leavePage();
  };
  return (
    <SettingsPage title={t("Питомцы")} className="gap-4">
      <p className="px-4 text-small text-muted-foreground">
        {t("Нажмите на питомца, чтобы примерить пол и окрас и выбрать его.")}
      </p>
      {/* three beside each other, two with large text */}
      <div className="grid grid-cols-[repeat(auto-fill,minmax(max(30%,5.6rem),1fr))] gap-2.5">
        {PET_SPECIES.map((species) => (
          <Tile
            key={species}
            species={species}
            pack={packs[species]}
            isOwn={pet?.species === species}
            isCovered={Boolean(chosenPack)}
            onClick={() => setChosen(species)}
          />
        ))}
      </div>
      {chosenPack && (
        <PetAdoptSheet
          pack={chosenPack}
          // a stored "no pet" may be out of date: only the server's counts
          pet={told === undefined ? pet || undefined : told}
          onClose={() => setChosen(null)}
          onChosen={onChosen}
        />
      )}
    </SettingsPage>
  );
}
