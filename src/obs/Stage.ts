import type { ObsRosterEntry } from "@/stores/calls";
import { element, Face } from "./face";
import { grid } from "./grid";
import type { PageOptions } from "./options";

interface Tile {
  element: HTMLElement;
  video: HTMLVideoElement;
  face: Face;
  label: HTMLElement;
  /** The stream and its number of video tracks: the video shows a new track only when it gets the stream again. */
  shown: string;
}

/** Size of the face shown for people without a camera: readable in a small source, not huge in a large one. */
const faceSize = (width: number, height: number): number =>
  Math.round(Math.min(360, 0.4 * Math.min(width, height)));

/** Cameras or shared screens, as large as the window lets them be. */
export class Stage {
  readonly #tiles = new Map<string, Tile>();

  constructor(
    private readonly box: HTMLElement,
    private readonly options: Pick<PageOptions, "view" | "isWhole" | "hasNames">,
    private readonly streamOf: (id: string) => MediaStream | null,
  ) {}

  show(people: readonly ObsRosterEntry[]): void {
    const isScreen = this.options.view === "screen";
    const shown = people.flatMap((person) => {
      const id = isScreen ? person.screen : person.stream;
      return id ? [{ id, person }] : [];
    });
    for (const [id, tile] of this.#tiles) if (!shown.some((entry) => entry.id === id)) this.#remove(id, tile);
    const places = grid(shown.length, innerWidth, innerHeight);
    const hasNames = this.options.hasNames ?? shown.length > 1;
    shown.forEach(({ id, person }, at) => {
      const tile = this.#tiles.get(id) ?? this.#add(id);
      const { x, y, width, height } =
        shown.length === 1 ? { x: 0, y: 0, width: innerWidth, height: innerHeight } : places[at]!;
      Object.assign(tile.element.style, {
        left: `${x}px`,
        top: `${y}px`,
        width: `${width}px`,
        height: `${height}px`,
      });
      tile.element.style.setProperty("--face", `${faceSize(width, height)}px`);
      const hasPicture = this.#play(tile, id) && (isScreen || person.video);
      tile.video.hidden = !hasPicture;
      tile.face.element.hidden = isScreen || hasPicture;
      tile.face.show(person);
      tile.label.textContent = person.name;
      tile.label.hidden = !hasNames;
    });
  }

  light(isSpeaking: (stream: string) => boolean): void {
    for (const [id, { element }] of this.#tiles) {
      element.classList.toggle("speaking", this.#tiles.size > 1 && isSpeaking(id));
    }
  }

  /** Returns whether there is a picture to show. */
  #play(tile: Tile, id: string): boolean {
    const stream = this.streamOf(id);
    const films = stream?.getVideoTracks() ?? [];
    const shown = stream ? `${stream.id} ${films.length}` : "";
    if (shown !== tile.shown) {
      tile.shown = shown;
      tile.video.srcObject = stream;
      // muted videos may always play; removing the stream meanwhile makes this fail
      if (stream) tile.video.play().catch(() => {});
    }
    return films.some(({ readyState }) => readyState === "live");
  }

  #add(id: string): Tile {
    const video = document.createElement("video");
    video.muted = true;
    video.playsInline = true;
    const face = new Face();
    const label = element("name");
    const tile = { element: element("tile", video, face.element, label), video, face, label, shown: "" };
    tile.element.classList.toggle("whole", this.options.isWhole || this.options.view === "screen");
    this.#tiles.set(id, tile);
    this.box.append(tile.element);
    return tile;
  }

  #remove(id: string, { element, video }: Tile): void {
    this.#tiles.delete(id);
    video.srcObject = null;
    element.remove();
  }
}
