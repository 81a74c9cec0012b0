import { after, Cleanup } from "@/platform/cleanup";
import { loadLottiePlayer } from "@/platform/lottie";
import { type LoadedPose, loadPetPose, type PetLook } from "@/stores/pet-packs";

/** Phones refuse pictures that are wider than 4096 px. */
const MOST_FRAMES = 32;
/** Twice as large as it is shown: sharp on phones, and smooth where the screen is coarse. */
const FRAME_PX = 120;
const FRAMES_PER_SECOND = 16;
/** A pet does the same few things again and again. Each strip takes up to 2 MB. */
const MOST_STRIPS = 4;

export interface Film {
  pose: string;
  species: string;
  look: PetLook;
}

/** All frames of a pose, side by side. */
interface Strip {
  picture: HTMLCanvasElement;
  frames: number;
  /** Of one round. */
  seconds: number;
}

/**
 * Plays a pet's poses in a small box. A player that draws all the time would take a quarter of a core for three pets:
 * so the first round is drawn frame by frame into a strip, and from then on the browser only moves that strip through
 * the box.
 */
export class PetFilm {
  #wanted = "";
  #stop = () => {};
  /** The one shown last at the end. */
  readonly #strips = new Map<string, Strip>();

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
    const known = this.#strips.get(name);
    if (known) {
      this.#stop();
      this.box.replaceChildren(known.picture);
      this.#play(name, known);
      return;
    }
    try {
      const [loaded, player] = await Promise.all([
        loadPetPose(species, pose, look),
        loadLottiePlayer("canvas"),
      ]);
      if (name === this.#wanted) this.#draw(name, loaded, player);
    } catch {
      // the next time it is wanted it is asked for again
      if (name === this.#wanted) this.#wanted = "";
    }
  }

  end(): void {
    this.#wanted = "";
    this.#stop();
    this.#strips.clear();
  }

  #play(name: string, strip: Strip): void {
    this.#strips.delete(name);
    this.#strips.set(name, strip);
    const [oldest] = this.#strips.keys();
    if (this.#strips.size > MOST_STRIPS) this.#strips.delete(oldest!);
    const { picture, frames, seconds } = strip;
    picture.style.transform = "";
    if (frames === 1) return;
    const end = `translateX(${-frames * this.size.width}px)`;
    const rounds = picture.animate([{ transform: "none" }, { transform: end }], {
      duration: 1000 * seconds,
      easing: `steps(${frames})`,
      iterations: Number.POSITIVE_INFINITY,
    });
    this.#stop = () => rounds.cancel();
  }

  /** Draws the strip, and shows each frame as it comes. */
  #draw(name: string, { data }: LoadedPose, player: Awaited<ReturnType<typeof loadLottiePlayer>>): void {
    this.#stop();
    const cleanup = new Cleanup();
    this.#stop = () => cleanup.run();
    const { width, height } = this.size;
    const sharpness = FRAME_PX / width;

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
    cleanup.add(() => {
      drawing.destroy();
      studio.remove();
    });

    const seconds = drawing.totalFrames / drawing.frameRate;
    const frames = this.isStill
      ? 1
      : Math.min(MOST_FRAMES, Math.max(2, Math.round(seconds * FRAMES_PER_SECOND)));
    const picture = document.createElement("canvas");
    const frameHeight = Math.round(height * sharpness);
    picture.width = FRAME_PX * frames;
    picture.height = frameHeight;
    Object.assign(picture.style, {
      width: `${width * frames}px`,
      maxWidth: "none",
      height: `${height}px`,
    });
    const brush = picture.getContext("2d");

    let frame = 0;
    const draw = () => {
      drawing.goToAndStop((frame * drawing.totalFrames) / frames, true);
      const drawn = studio.querySelector("canvas");
      if (drawn) brush?.drawImage(drawn, frame * FRAME_PX, 0, FRAME_PX, frameHeight);
      picture.style.transform = `translateX(${-frame * width}px)`;
      if (frame === 0) this.box.replaceChildren(studio, picture);
      frame += 1;
      if (frame < frames) {
        drawSoon();
        return;
      }
      cleanup.run();
      this.#play(name, { picture, frames, seconds });
    };
    let request = 0;
    let stopWaiting = () => {};
    // no more often than it moves, and never while nobody looks
    const drawSoon = () => {
      stopWaiting = after((1000 * seconds) / frames - 8, () => {
        request = requestAnimationFrame(draw);
      });
    };
    cleanup.add(() => {
      stopWaiting();
      cancelAnimationFrame(request);
    });
    request = requestAnimationFrame(draw);
  }
}
