import type { AnimationItem } from "lottie-web";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { useIsNear } from "@/components/kit";
import { loadLottiePlayer } from "@/platform/lottie";
import { useMotionReduced } from "@/platform/motion";
import type { PetSex } from "@/server/api/records";
import { getLoadedPetPack, loadPetPose, type PetPack } from "@/stores/pet-packs";

const USUAL_SCALE = 0.3;
const USUAL_CANVAS = [200, 240] as const;

export interface PetAnimationProps {
  species: string;
  pose: string;
  /** Empty for the usual one. */
  coat?: string;
  sex?: PetSex | "";
  /** Missing or null for what the species usually wears. */
  acc?: readonly string[] | null;
  /** From the drawing's units to pixels. */
  scale?: number;
  /** Faces the other way. */
  flip?: boolean;
  paused?: boolean;
  className?: string;
  /** Hears of the species' pack whenever a pose has come. */
  onPack?: (pack: PetPack) => void;
}

/** One pet in one pose, over and over for as long as it can be seen. */
export function PetAnimation({
  species,
  pose,
  coat,
  sex,
  acc,
  scale,
  flip,
  paused = false,
  className,
  onPack,
}: PetAnimationProps) {
  const [box, setBox] = useState<HTMLDivElement | null>(null);
  const playing = useRef<AnimationItem | null>(null);
  const [pack, setPack] = useState(() => getLoadedPetPack(species));
  const isNear = useIsNear(box);
  const isStill = useMotionReduced() || paused || !isNear;

  const show = useEffectEvent(
    (animationData: unknown, loaded: PetPack, player: typeof import("lottie-web").default) => {
      setPack(loaded);
      onPack?.(loaded);
      playing.current?.destroy();
      playing.current = player.loadAnimation({
        container: box!,
        renderer: "svg",
        loop: true,
        autoplay: !isStill,
        animationData,
        rendererSettings: { preserveAspectRatio: "xMidYMid meet" },
      });
    },
  );
  const worn = acc?.join();
  useEffect(() => {
    let isWanted = true;
    const look = { coat, sex, acc: worn === undefined ? null : worn.split(",").filter(Boolean) };
    Promise.all([loadPetPose(species, pose, look), loadLottiePlayer("svg")]).then(
      ([{ data, pack: loaded }, player]) => isWanted && show(data, loaded, player),
      () => {}, // what stood here stays
    );
    return () => {
      isWanted = false;
    };
  }, [species, pose, coat, sex, worn]);
  useEffect(() => {
    if (isStill) playing.current?.pause();
    else playing.current?.play();
  }, [isStill]);
  useEffect(() => () => playing.current?.destroy(), []);

  const [width, height] = pack?.canvas ?? USUAL_CANVAS;
  const size = scale ?? pack?.scale ?? USUAL_SCALE;
  return (
    <div
      ref={setBox}
      aria-hidden
      className={className}
      style={{ width: width * size, height: height * size, scale: flip ? "-1 1" : undefined }}
    />
  );
}
