import { Cleanup } from "@/platform/cleanup";
import { loadLottiePlayer } from "@/platform/lottie";
import { type LoadedPose, loadPetPose, type PetLook } from "@/stores/pet-packs";

/** Phones refuse pictures that are wider than 4096 px. */
const MOST_FRAMES = 32;
const WIDEST_FRAME_PX = 120;
const FRAMES_PER_SECOND = 16;

export interface Film {
  pose: string;
  species: string;
  look: PetLook;
}

/**
 * Plays a pet's poses in a small box. A player that draws all the time would take a quarter of a core for three pets:
 * so the first round is drawn frame by frame, side by side into one picture, and from then on the browser only moves
 * that picture through the box.
 */
export class PetFilm {
  #wanted = "";
  #stop = () => {};

  constructor(
    private readonly box: HTMLElement,
    /** Of the box, px. */
    private readonly size: { width: number; height: number },
    /** One still picture of each pose is enough. */
    private readonly isStill: boolean,
  ) {}

  /** What was shown stays until the new pose has come. */
  async show({ species, pose, look }: Film): Promise<void> {
    const name = JSON.stringify([species, pose, look]);
    if (name === this.#wanted) return;
    this.#wanted = name;
    try {
      const [loaded, player] = await Promise.all([
        loadPetPose(species, pose, look),
        loadLottiePlayer("canvas"),
      ]);
      if (name === this.#wanted) this.#draw(loaded, player);
    } catch {
      // the next time it is wanted it is asked for again
      if (name === this.#wanted) this.#wanted = "";
    }
  }

  end(): void {
    this.#wanted = "";
    this.#stop();
  }

  #draw({ data }: LoadedPose, player: Awaited<ReturnType<typeof loadLottiePlayer>>): void {
    this.#stop();
    const cleanup = new Cleanup();
    this.#stop = () => cleanup.run();
    const { width, height } = this.size;
    const sharpness = Math.min(window.devicePixelRatio || 1, WIDEST_FRAME_PX / width);

    // the player wants a place of its own that has a size
    const studio = document.createElement("div");
    Object.assign(studio.style, {
      position: "absolute",
      width: `${width}px`,
      height: `${height}px`,
      visibility: "hidden",
    });
    this.box.append(studio);
    const drawing = player.loadAnimation({
      container: studio,
      renderer: "canvas",
      loop: false,
      autoplay: false,
      animationData: data,
      rendererSettings: { dpr: sharpness } as object,
    });
    const closeStudio = () => {
      drawing.destroy();
      studio.remove();
    };
    cleanup.add(closeStudio);

    const seconds = drawing.totalFrames / drawing.frameRate;
    const count = this.isStill
      ? 1
      : Math.min(MOST_FRAMES, Math.max(2, Math.round(seconds * FRAMES_PER_SECOND)));
    const strip = document.createElement("canvas");
    const [frameWidth, frameHeight] = [Math.round(width * sharpness), Math.round(height * sharpness)];
    strip.width = frameWidth * count;
    strip.height = frameHeight;
    Object.assign(strip.style, { width: `${width * count}px`, maxWidth: "none", height: `${height}px` });
    const brush = strip.getContext("2d");

    let frame = 0;
    let startedAt = 0;
    let request = 0;
    cleanup.add(() => cancelAnimationFrame(request));
    const draw = (now: number) => {
      startedAt ||= now;
      if (now - startedAt >= (1000 * seconds * frame) / count) {
        drawing.goToAndStop((frame * drawing.totalFrames) / count, true);
        const picture = studio.querySelector("canvas");
        if (picture) brush?.drawImage(picture, frame * frameWidth, 0, frameWidth, frameHeight);
        strip.style.transform = `translateX(${-frame * width}px)`;
        if (frame === 0) this.box.replaceChildren(studio, strip);
        frame += 1;
      }
      if (frame < count) {
        request = requestAnimationFrame(draw);
        return;
      }
      closeStudio();
      if (count === 1) return;
      const round = strip.animate([{ transform: "none" }, { transform: `translateX(${-count * width}px)` }], {
        duration: 1000 * seconds,
        easing: `steps(${count})`,
        iterations: Number.POSITIVE_INFINITY,
      });
      cleanup.add(() => round.cancel());
    };
    request = requestAnimationFrame(draw);
  }
}
