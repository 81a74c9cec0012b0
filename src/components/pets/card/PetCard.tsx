/*
 * Shows a person's pet and lets one feed or stroke it, with extra controls for the owner.
 * `OnePetCard` creates a `ShownPet`, loads it and chooses between the card, a placeholder, an
 * invitation and nothing. Inside `Card`, taps and buttons meet in `runPetCare`, which asks
 * `ShownPet` for the care and reports the result. The pet is read from that object's store, and
 * the same object is handed on to the name, looks and whereabouts parts so that they work on one
 * pet.
 */
import { PawPrint, Utensils } from "lucide-react";
import { useEffect, useState } from "react";
import { asTextColor, Button, SettingsCard } from "@/components/kit";
import { nameOfPet, PetStage, PetTaps, tellFed, tellStroked } from "@/components/pets/view";
import { after, every } from "@/platform/cleanup";
import { translate, useT } from "@/platform/i18n";
import { navigate } from "@/platform/links";
import { useStore } from "@/platform/store";
import { toast, toastFailure } from "@/platform/toast";
import type { Pet, PetCareAction } from "@/server/api/records";
import { prepareSounds } from "@/stores/notify";
import {
  bySex,
  getLoadedPetPack,
  loadPetPack,
  petMoodBadge,
  playPetTapSound,
  poseForMood,
} from "@/stores/pet-packs";
import { petsEnabled } from "@/stores/pets";
import { CareNote } from "./CareNote";
import { PetLooks } from "./PetLooks";
import { PetName } from "./PetName";
import { PetPlace } from "./PetPlace";
import { ShownPet } from "./ShownPet";
import { Whereabouts } from "./Whereabouts";

/**
 * How long a passing pose stays, in milliseconds.
 */
const EAT_MS = 3000;
const PURR_MS = 2600;
const SCALE = 0.62;

export interface PetCardProps {
  profileId: string;
  /** On the user's own profile, who may change the pet. */
  own?: boolean;
  /** Hears of the user's new score after each care. */
  onVibe?: (vibe: number) => void;
}

/** The key drops all state for another person: late answers would show up on the wrong card. */
export default function PetCard(props: PetCardProps) {
  return petsEnabled() && <OnePetCard key={props.profileId} {...props} />;
}

/** True once the list of what the pet can wear has loaded or failed: half of its owner's card needs it. */
function useIsDressed(species: string | undefined): boolean {
  // Keeps the species and not a plain flag: if "cat" was tried and the pet becomes a "dog", the
  // comparison fails and the wait starts over.
  const [tried, setTried] = useState<string>();
  useEffect(() => {
    if (!species) return;
    const end = () => setTried(species);
    // A failure counts as an end too, or the owner would wait for the card forever.
    loadPetPack(species).then(end, end);
  }, [species]);
  // A pack loaded earlier counts from the first render, without waiting for the effect. With no
  // species both sides are undefined and this is true, which does no harm because `OnePetCard`
  // checks for the pet first.
  return tried === species || getLoadedPetPack(species) !== null;
}

function OnePetCard({ profileId, own = false, onVibe }: PetCardProps) {
  // The initialiser runs once per mount, so renders share one object. It never sees a later
  // `profileId`; the key in `PetCard` mounts a new component for that.
  const [state] = useState(() => new ShownPet(profileId, own));
  const pet = useStore(state.shown);
  const [isLoading, setLoading] = useState(true);
  useEffect(() => void state.load().then(() => setLoading(false)), [state]);
  const isDressed = useIsDressed(pet?.species);
  // Visitors see the card as soon as there is a pet; the owner also waits for the pack, and gets
  // the placeholder below until then.
  if (pet && (isDressed || !own)) return <Card pet={pet} state={state} own={own} onVibe={onVibe} />;
  // null means there is no pet. The owner is invited to choose one, while a visitor gets nothing
  // once loading has ended.
  if (pet === null && own) return <NoPet />;
  return pet || isLoading ? <PetPlace profileId={profileId} own={own} /> : null;
}

function NoPet() {
  const t = useT();
  return (
    <div className="plate grid justify-items-center gap-1 px-5 py-6 text-center">
      <span className="mb-1 grid size-12 place-items-center rounded-pill bg-pet/14 text-pet">
        <PawPrint size={24} />
      </span>
      <p className="text-row font-semibold">{t("Питомца пока нет")}</p>
      <p className="text-small text-muted-foreground">{t("Выберите, кто будет жить с вами в чатах")}</p>
      <Button className="mt-3" onClick={() => navigate("/profile/pets")}>
        {t("Добавить питомца")}
      </Button>
    </div>
  );
}

/** A pose for a while, in place of that of the mood. */
function usePassingPose() {
  const [passing, setPassing] = useState<string | null>(null);
  // An object that is changed in place, so a new timer causes no render.
  const [timer] = useState({ stop: () => {} });
  // Reads `stop` at unmount, so it ends the latest timer and not the one from the first render.
  useEffect(() => () => timer.stop(), [timer]);
  const show = (pose: string, ms: number) => {
    // Without this an older timer would cut the new pose short: purring from 0 would end at 2600
    // ms, and with it an eating pose begun at 1000 that should last until 4000.
    timer.stop();
    setPassing(pose);
    timer.stop = after(ms, () => setPassing(null));
  };
  return { passing, show };
}

interface CardProps {
  pet: Pet;
  state: ShownPet;
  own: boolean;
  onVibe?: (vibe: number) => void;
}

function Card({ pet, state, own, onVibe }: CardProps) {
  const t = useT();
  const { species, sex, mood, color, accessories, level } = pet;
  // Starts with a pack that is already loaded; otherwise null until `PetStage` hands one over
  // through `onPack`.
  const [pack, setPack] = useState(() => getLoadedPetPack(species));
  const { passing, show } = usePassingPose();
  const [taps] = useState(() => new PetTaps());
  // Returns `stop` itself as the cleanup, so React calls it when the card goes.
  useEffect(() => taps.stop, [taps]);
  useEffect(prepareSounds, []);
  const [, redraw] = useState(0);
  // Redraws once a minute, as the text about the next care is worked out during rendering. The
  // number itself is not used.
  useEffect(() => every(60_000, () => redraw((minutes) => minutes + 1)), []);
  const isCaring = useStore(state.isCaring);
  const name = nameOfPet(pet);
  const badge = petMoodBadge(mood, sex);

  // Gives the pet after the care, or null when nothing came of it, so callers can tie a pose or
  // message to success. It catches failures itself. `quiet` silences the failure toast and the
  // thanks for stroking, but not `tellFed`.
  const runPetCare = async (action: PetCareAction, quiet = false): Promise<Pet | null> => {
    try {
      const result = await state.care(action);
      if (!result) return null;
      onVibe?.(result.vibe);
      if (action === "feed") tellFed(result.pet, result.vibe_gain);
      else if (!quiet) {
        // The two forms differ in the gender of the Russian adjective.
        const text = bySex(sex, "{name} доволен — +{n} к вайбу", "{name} довольна — +{n} к вайбу");
        toast.success(translate(text, { name, n: result.vibe_gain }));
      }
      return result.pet;
    } catch (error) {
      if (!quiet) toastFailure(error, "Не получилось");
      return null;
    }
  };
  // `PetTaps` gets the time of the click and decides which of the callbacks to call.
  const onTap = (at: number) =>
    taps.tap(at, {
      touch() {
        playPetTapSound(pack);
        show("purr", PURR_MS);
      },
      // Asked for quietly, because `tellStroked` does the telling here.
      stroke: async () => {
        const stroked = await runPetCare("pet", true);
        if (stroked) tellStroked(stroked);
      },
      // The pose starts before the answer, unlike the feed button, which waits for success.
      feed() {
        show("eat", EAT_MS);
        void runPetCare("feed");
      },
    });

  // A passing pose goes before that of the mood. The bar is held between 3 and 100 percent, so
  // level 0 still shows a sliver of 3, while the label for screen readers gives the level as it
  // is. The care buttons are off during a care and when `can_care` is false.
  return (
    <div className="grid gap-4">
      <SettingsCard>
        {/* one element: the card draws lines between its children */}
        <div className="pb-4">
          <PetName pet={pet} name={name} state={state} own={own}>
            <span
              className="shrink-0 rounded-pill px-2.5 py-0.5 text-tiny font-semibold"
              style={{
                color: asTextColor(badge.color),
                background: `color-mix(in srgb, ${badge.color} 16%, transparent)`,
              }}
            >
              {t(badge.label)}
            </span>
          </PetName>
          <div className="grid gap-3 px-4 pt-3">
            <button
              type="button"
              aria-label={t("Погладить {name}", { name })}
              // a held key repeats itself
              onKeyDown={(event) => event.repeat && event.preventDefault()}
              onClick={({ timeStamp }) => onTap(timeStamp)}
              className="flex w-full touch-manipulation justify-center rounded-card bg-pet/12 pt-3"
            >
              <PetStage
                species={species}
                pose={passing ?? poseForMood(mood)}
                coat={color}
                sex={sex}
                acc={accessories}
                scale={SCALE}
                onPack={setPack}
              />
            </button>
            <div
              role="img"
              aria-label={t("Состояние: {n}%", { n: level })}
              className="h-1.5 overflow-hidden rounded-pill bg-ink/10"
            >
              <span
                className="block h-full rounded-pill transition-[width]"
                style={{ width: `${Math.min(100, Math.max(3, level))}%`, background: badge.color }}
              />
            </div>
            <div className="flex flex-wrap gap-2">
              <Button
                variant="secondary"
                className="flex-1 px-3"
                disabled={isCaring || !pet.can_care}
                onClick={async () => (await runPetCare("feed")) && show("eat", EAT_MS)}
              >
                <Utensils size={17} />
                {t("Покормить")}
              </Button>
              <Button
                variant="secondary"
                className="flex-1 px-3"
                disabled={isCaring || !pet.can_care}
                onClick={async () => {
                  // The sound answers the click at once; the pose waits for the result.
                  playPetTapSound(pack);
                  if (await runPetCare("pet")) show("purr", PURR_MS);
                }}
              >
                <PawPrint size={17} />
                {t("Погладить")}
              </Button>
            </div>
            <CareNote pet={pet} />
          </div>
          {own && <PetLooks pet={pet} pack={pack} state={state} />}
        </div>
      </SettingsCard>
      {own && <Whereabouts pet={pet} name={name} state={state} />}
    </div>
  );
}
