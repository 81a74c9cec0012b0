/*
 * Plays one animated sticker or video a single time, off screen, and copies its current picture
 * onto many canvases. Both kinds of player are wrapped as a Source, which FrameMirror reads once
 * per animation frame and draws onto the registered canvases. The owner hears once when the first
 * picture is there, or hears of a failure, and must call stop() to end the playing.
 */
import { videoFromPoster } from "@/components/kit";
import { isMp4Url, isTgsUrl, isWebmUrl, renderLottieOffscreen } from "@/components/stickers/animated";
import { Cleanup } from "@/platform/cleanup";

/** Sharp enough for a copy that fills the screen, and no work for the many small ones. */
const RENDER_PX = 320;

export type MediaKind = "tgs" | "video" | "img";

/**
 * An address that matches no known kind counts as a still picture.
 */
export function mediaKindOf(url: string): MediaKind {
  if (isTgsUrl(url)) return "tgs";
  return videoFromPoster(url) || isWebmUrl(url) || isMp4Url(url) ? "video" : "img";
}

interface Source {
  /** Nothing while there is no frame yet. */
  read(): { frame: CanvasImageSource; width: number; height: number } | null;
  stop(): void;
}

async function playAnimation(url: string): Promise<Source> {
  const { canvas, destroy } = await renderLottieOffscreen(url, RENDER_PX);
  return {
    read: () => (canvas.width > 0 ? { frame: canvas, width: canvas.width, height: canvas.height } : null),
    stop: destroy,
  };
}

async function playVideo(url: string, onFailed: () => void): Promise<Source> {
  const video = document.createElement("video");
  // browsers don't play what isn't on the page
  video.style.cssText = "position:fixed;left:-10px;top:0;width:2px;height:2px;pointer-events:none";
  // Browsers let a video start without a tap only while it is muted.
  Object.assign(video, { muted: true, loop: true, playsInline: true, preload: "auto", onerror: onFailed });
  video.src = videoFromPoster(url) ?? url;
  document.body.append(video);
  video.play().catch(() => {}); // it stands still then
  return {
    // Before the first frame is decoded the video has no size, and drawWhole would divide by zero.
    read: () =>
      video.readyState >= video.HAVE_CURRENT_DATA && video.videoWidth > 0
        ? { frame: video, width: video.videoWidth, height: video.videoHeight }
        : null,
    stop: () => {
      // The handler goes first, so that taking the video apart can't be reported as a failure.
      // Dropping the source and loading again then makes the browser let go of the media.
      video.onerror = null;
      video.pause();
      video.removeAttribute("src");
      video.load();
      video.remove();
    },
  };
}

/** A moving sticker that is played once and seen in many places. */
export class FrameMirror {
  readonly #run = new Cleanup();
  readonly #canvases = new Set<HTMLCanvasElement>();
  #isStopped = false;

  constructor(
    url: string,
    private readonly tell: { onReady: () => void; onFailed: () => void },
  ) {
    // Whatever is not tgs goes to a video element, so a caller must rule out still pictures first,
    // as usePreloadEffectMedia does.
    const source = mediaKindOf(url) === "tgs" ? playAnimation(url) : playVideo(url, tell.onFailed);
    source.then(this.#show, () => {
      if (!this.#isStopped) tell.onFailed();
    });
  }

  /** The canvas shows the sticker from now on, for as long as it stands on the page. */
  register = (canvas: HTMLCanvasElement): void => void this.#canvases.add(canvas);

  stop(): void {
    this.#isStopped = true;
    this.#run.run();
  }

  #show = (source: Source): void => {
    // stop() may come while the source is still loading; nothing else holds the source then, so it
    // is ended here.
    if (this.#isStopped) {
      source.stop();
      return;
    }
    this.#run.add(source.stop);
    let isReady = false;
    let request = 0;
    const copy = () => {
      // The next frame is asked for before the early return below, or the loop would end at the
      // first missing picture.
      request = requestAnimationFrame(copy);
      const picture = source.read();
      if (!picture) return;
      if (!isReady) this.tell.onReady();
      isReady = true;
      for (const canvas of this.#canvases) {
        // A canvas that has left the page is forgotten here, so it must be on the page when
        // registered and needs registering again if it comes back.
        if (canvas.isConnected) drawWhole(canvas, picture);
        else this.#canvases.delete(canvas);
      }
    };
    copy();
    // The request changes with each frame; the closure reads the latest one when it runs.
    this.#run.add(() => cancelAnimationFrame(request));
  };
}

function drawWhole(
  canvas: HTMLCanvasElement,
  { frame, width, height }: { frame: CanvasImageSource; width: number; height: number },
): void {
  const context = canvas.getContext("2d");
  if (!context) return;
  // The smaller ratio keeps the whole picture visible: 320 by 320 on a canvas of 100 by 50 gives
  // 50 by 50, with 25 px free left and right.
  const scale = Math.min(canvas.width / width, canvas.height / height);
  const [w, h] = [width * scale, height * scale];
  context.clearRect(0, 0, canvas.width, canvas.height);
  context.drawImage(frame, (canvas.width - w) / 2, (canvas.height - h) / 2, w, h);
}
