import { useEffect, useEffectEvent, useRef, useState } from "react";
import { nameOfPet, PetTaps } from "@/components/pets/view";
import { useT } from "@/platform/i18n";
import { useMotionReduced } from "@/platform/motion";
import type { Pet } from "@/server/api/records";
import {
  getLoadedPetPack,
  loadPetPack,
  loadPetPose,
  type PetPack,
  playPetTapSound,
} from "@/stores/pet-packs";
import { careInChat } from "./caring";
import { PetFilm } from "./PetFilm";
import { PetLife } from "./PetLife";
import { PetSprite } from "./PetSprite";
import type { Feed } from "./perches";

const EAT_MS = 3200;
const PURR_MS = 2600;
/** How much of the drawing's width takes taps: those at its sides are meant for the message. */
const TOUCH_SHARE = 0.74;

interface ChatPetProps {
  pet: Pet;
  isGroup: boolean;
  feed: Feed;
}

function usePack(species: string): PetPack | null {
  const [pack, setPack] = useState(() => getLoadedPetPack(species));
  useEffect(() => {
    let isWanted = true;
    loadPetPack(species).then(
      (loaded) => isWanted && setPack(loaded),
      () => {},
    );
    return () => {
      isWanted = false;
    };
  }, [species]);
  return pack?.species === species ? pack : null;
}

/** One pet on the messages of a chat. */
export function ChatPet(props: ChatPetProps) {
  const pack = usePack(props.pet.species);
  return pack && <Walker key={pack.species} {...props} pack={pack} />;
}

function Walker({ pet, isGroup, feed, pack }: ChatPetProps & { pack: PetPack }) {
  const t = useT();
  const { id, species, sex, color: coat, accessories: acc, mood, owner_id: ownerId } = pet;
  const isStill = useMotionReduced();
  const tall = useRef<HTMLDivElement>(null);
  const wide = useRef<HTMLDivElement>(null);
  const body = useRef<HTMLDivElement>(null);
  const touch = useRef<HTMLButtonElement>(null);
  const film = useRef<PetFilm | null>(null);
  const life = useRef<PetLife | null>(null);
  const [pose, setPose] = useState("sit");
  const [taps] = useState(() => new PetTaps());
  useEffect(() => taps.stop, [taps]);

  const [canvasWidth, canvasHeight] = pack.canvas;
  const width = canvasWidth * pack.scale;
  const height = canvasHeight * pack.scale;
  const feet = PetSprite.feetOf(pack);

  useEffect(() => {
    const shown = new PetFilm(body.current!, { width, height }, isStill);
    film.current = shown;
    return () => shown.end();
  }, [width, height, isStill]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new film begins with the pose as well
  useEffect(() => {
    void film.current?.show({ species, pose, look: { sex, coat, acc } });
  }, [species, pose, sex, coat, acc?.join(), isStill]);
  useEffect(() => {
    // loaded ahead: without its pose a pet would slide along sitting, or answer a tap late
    for (const soon of ["walk", "purr", "eat"]) {
      loadPetPose(species, soon, { sex, coat, acc }).catch(() => {});
    }
  }, [species, sex, coat, acc]);

  const begin = useEffectEvent(() => {
    const parts = { tall: tall.current!, wide: wide.current!, body: body.current!, touch: touch.current! };
    const sprite = new PetSprite(parts, feet);
    life.current = new PetLife(feed, sprite, pack, { id, ownerId, mood, isGroup, isStill }, setPose);
    return life.current.start();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another owner is another life
  useEffect(() => begin(), [id, ownerId, isGroup, isStill, feed]);
  useEffect(() => life.current?.feel(mood), [mood]);

  const onTap = (at: number) =>
    taps.tap(at, {
      touch() {
        playPetTapSound(pack);
        life.current?.react("purr", PURR_MS);
      },
      stroke: () => void careInChat(pet, "pet"),
      feed() {
        life.current?.react("eat", EAT_MS);
        void careInChat(pet, "feed");
      },
    });

  return (
    <div ref={tall} className="absolute top-0 left-0 w-0">
      <div ref={wide} className="relative opacity-0" style={{ width, height }}>
        <div ref={body} className="size-full overflow-clip" />
        <button
          ref={touch}
          type="button"
          tabIndex={-1} // `PetSprite` sets 0 while the pet is shown
          aria-label={t("Погладить {name}", { name: nameOfPet(pet) })}
          // the message field keeps the focus: on this button, the next Enter would stroke the pet again
          onMouseDown={(event) => event.preventDefault()}
          // a held key repeats itself
          onKeyDown={(event) => event.repeat && event.preventDefault()}
          onClick={({ timeStamp }) => onTap(timeStamp)}
          className="pointer-events-none absolute inset-x-0 top-1 mx-auto touch-manipulation rounded-card"
          style={{ width: width * TOUCH_SHARE, height: feet.y - 4 }}
        />
      </div>
    </div>
  );
}
