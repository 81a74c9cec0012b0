import { after } from "@/platform/cleanup";
import { type LottiePlayer, loadLottiePlayer } from "@/platform/lottie";
import { type LoadedPose, loadPetPose, type PetLook } from "@/stores/pet-packs";
import { MOST_FRAMES, restStrip, type Strip, takePicture, takeStrip } from "./strips";

const FRAMES_PER_SECOND = 16;

/** The screen's pixels for each of the page's; more than two nobody sees, and large pictures take long to show. */
const sharpness = (): number => Math.min(2, Math.ceil(devicePixelRatio));

export interface Film {
  pose: string;
  species: string;
  look: PetLook;
}

/**
 * Plays a pet's poses in a small box. A player that draws all the time would take a quarter of a core for three pets:
 * so the frames of its first round are copied into a strip, and from then on the browser only moves that strip through
 * the box.
 */
export class PetFilm {
  #wanted = "";
  #seen = "";
  #endSeen = () => {};
  /** Ends the pose that is still being prepared. */
  #endNext = () => {};

  constructor(
    private readonly box: HTMLElement,
    /** Of the box, px. */
    private readonly size: { width: number; height: number },
    /** One still picture of each pose is enough. */
    private readonly isStill: boolean,
  ) {}

  /** What was shown stays until the new pose has come. */
  async show({ species, pose, look }: Film): Promise<void> {
    const name = JSON.stringify([species, pose, look, this.isStill, sharpness()]);
    if (name === this.#wanted) return;
    this.#wanted = name;
    this.#dropNext();
    if (name === this.#seen) return;
    const known = takeStrip(name);
    if (known) {
      this.#play(name, known);
      return;
    }
    try {
      const [loaded, player] = await Promise.all([
        loadPetPose(species, pose, look),
        loadLottiePlayer("canvas"),
      ]);
      // a turn later: drawing takes long, and the caller has other work to do in this frame
      if (name === this.#wanted) this.#endNext = after(0, () => this.#draw(name, loaded, player));
    } catch {
      // so that the next `show` loads it again
      if (name === this.#wanted) this.#wanted = "";
    }
  }

  end(): void {
    this.#wanted = "";
    this.#dropNext();
    this.#endSeen();
  }

  #dropNext(): void {
    const end = this.#endNext;
    this.#endNext = () => {};
    end();
  }

  #see(name: string, content: HTMLElement, end: () => void): void {
    this.#endSeen();
    this.#endSeen = end;
    this.#seen = name;
    this.box.replaceChildren(content);
  }

  #play(name: string, strip: Strip): void {
    const { picture, frames, seconds } = strip;
    let rounds: Animation | undefined;
    this.#see(name, picture, () => {
      rounds?.cancel();
      restStrip(name, strip);
    });
    if (frames === 1) return;
    const end = `translateX(${-frames * this.size.width}px)`;
    rounds = picture.animate([{ transform: "none" }, { transform: end }], {
      duration: 1000 * seconds,
      easing: `steps(${frames})`,
      iterations: Number.POSITIVE_INFINITY,
    });
  }

  /** Shows the first round as it is drawn. The strip stays out of the page until it is whole: it is large. */
  #draw(name: string, { data }: LoadedPose, player: LottiePlayer): void {
    const { width, height } = this.size;
    const dpr = sharpness();
    const [frameWidth, frameHeight] = [width * dpr, height * dpr].map(Math.round) as [number, number];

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
      rendererSettings: { dpr } as object,
    });

    const seconds = drawing.totalFrames / drawing.frameRate;
    const frames = this.isStill
      ? 1
      : Math.min(MOST_FRAMES, Math.max(2, Math.round(seconds * FRAMES_PER_SECOND)));
    const picture = takePicture(frameWidth * MOST_FRAMES, frameHeight);
    Object.assign(picture.style, {
      width: `${width * MOST_FRAMES}px`,
      maxWidth: "none",
      height: `${height}px`,
    });
    const brush = picture.getContext("2d");

    let frame = 0;
    const draw = () => {
      drawing.goToAndStop((frame * drawing.totalFrames) / frames, true);
      const drawn = studio.querySelector("canvas");
      // without its outermost pixels, which would show beside the next frame
      const [x, inner] = [frame * frameWidth + 1, frameWidth - 2];
      if (drawn) brush?.drawImage(drawn, 1, 0, inner, frameHeight, x, 0, inner, frameHeight);
      if (frame === 0) {
        this.#endNext = () => {};
        this.#see(name, studio, stop);
        studio.style.visibility = "";
      }
      frame += 1;
      if (frame < frames) drawSoon();
      else this.#play(name, { picture, frames, seconds });
    };
    let request = requestAnimationFrame(draw);
    let stopWaiting = () => {};
    // once for each frame of the pose, and not while the page is hidden
    const drawSoon = () => {
      stopWaiting = after((1000 * seconds) / frames - 8, () => {
        request = requestAnimationFrame(draw);
      });
    };
    const stop = () => {
      stopWaiting();
      cancelAnimationFrame(request);
      drawing.destroy();
      studio.remove();
    };
    this.#endNext = stop;
  }
}
