/*
 * Turns bundled files into message attachments, stored under the account of whoever sends them. A
 * caller names a thing, a photo, a voice or a note; the bytes are read from disk, saved through
 * the service's files, and returned as fields that point to the stored id. Measures, durations and
 * previews come from list.json, keyed by file name. Attachments pass through #keep, which saves a
 * file once per owner for the life of a Shelf, while openCopy goes round it and saves anew.
 */
import { readFileSync } from "node:fs";
import type { Service } from "../context";
import type { StoredFile } from "../files";
import { captionOf, type NewTrack } from "../library";
import type { Login } from "./people";

/** What a message carries beside its text, as a client sends it. */
export type Attachment = Record<string, unknown>;

/** What people send each other, and how they call it. Photos of the club go by their numbers. */
const THINGS = {
  sunset: { file: "photo-42.webp", name: "Вечер на даче.webp" },
  morning: { file: "photo-72.webp", name: "Утро в горах.webp" },
  sea: { file: "photo-85.webp", name: "Море.webp" },
  veranda: { file: "veranda.jpg", name: "Вид с веранды.jpg" },
  daisies: { file: "photo-74.webp", name: "Ромашки.webp" },
  poppies: { file: "photo-98.webp", name: "Маки.webp" },
  asters: { file: "photo-26.webp", name: "Астры.webp" },
  yellow: { file: "photo-86.webp", name: "Жёлтые, не знаю какие.webp" },
  camp: { file: "photo-81.webp", name: "Ночёвка.webp" },
  lake: { file: "photo-65.webp", name: "Озеро.webp" },
  ridge: { file: "photo-60.webp", name: "Хребет.webp" },
  forest: { file: "photo-20.webp", name: "Лес.webp" },
  balloons: { file: "photo-10.webp", name: "Шары над долиной.webp" },
  bicycle: { file: "photo-23.webp", name: "Готовый велосипед.webp" },
  pie: { file: "photo-76.webp", name: "Пирог.webp" },
  joy: { file: "joy.gif", name: "Барсик услышал «рыба».gif" },
  cat: { file: "cat.png", name: "Барсик без фона.png" },
  road: { file: "road.webm", name: "Дорога на дачу.webm" },
  waves: { file: "waves.webm", name: "Волны.webm" },
  snow: { file: "snow.webm", name: "Барсик и снег.webm" },
  lullaby: { file: "lullaby.mp3", name: "Соня — Колыбельная для трамвая.mp3" },
  rain: { file: "rain.mp3", name: "Соня — Тёплый дождь.mp3" },
  ride: { file: "ride.mp3", name: "Борис и звонок — Под горку.mp3" },
  turn: { file: "turn.mp3", name: "Тимур и перевал — Первый поворот.mp3" },
  windows: { file: "windows.mp3", name: "Соня — Окна электрички.mp3" },
  tea: { file: "tea.mp3", name: "Два подстаканника — Чай в плацкарте.mp3" },
  yards: { file: "yards.mp3", name: "Катя и дворник — Дворами.mp3" },
  station: { file: "station.mp3", name: "Хор пассажиров — Станция без названия.mp3" },
  estimate: { file: "estimate.pdf", name: "Смета на крышу.pdf" },
  concert: { file: "concert.pdf", name: "Программа концерта.pdf" },
} as const;

/**
 * Callers are held to these keys at compile time, so a lookup in THINGS needs no check for a
 * missing entry.
 */
export type ThingName = keyof typeof THINGS;

/**
 * One entry of list.json. Each fact is optional, and a file without an entry yields undefined for
 * all of them instead of failing.
 */
interface Facts {
  width?: number;
  height?: number;
  /**
   * Used for songs, voices and notes; #file doesn't pass it on.
   */
  seconds?: number;
  /**
   * Goes in with the save and is read back from the stored file as file_preview.
   */
  preview?: string;
}

/**
 * Resolved against this module, so the working directory doesn't matter. It blocks while reading
 * and throws if the file is absent.
 */
const read = (name: string): Buffer => readFileSync(new URL(`./files/${name}`, import.meta.url));

/** Hands the sample's files to whoever sends them; everybody who sends one owns a copy. */
export class Shelf {
  /**
   * Read while a Shelf is constructed, so a missing or malformed list.json fails right there. The
   * cast is not checked at run time.
   */
  readonly #facts = JSON.parse(read("list.json").toString()) as Record<string, Facts>;
  /**
   * Holds promises instead of finished files: two requests made at the same time find the same
   * entry and share one save. A failed save stays here as well, so later requests for that pair
   * fail with it.
   */
  readonly #kept = new Map<string, Promise<StoredFile>>();

  constructor(
    private readonly service: Service,
    private readonly ids: Record<Login, string>,
  ) {}

  #keep(owner: Login, file: string, name: string): Promise<StoredFile> {
    // The same file sent by two people is stored twice, once for each owner. The name is no part
    // of the key, so the first request decides it.
    const key = `${owner}/${file}`;
    const { preview } = this.#facts[file] ?? {};
    // The right side of ?? runs just when nothing is kept yet, so a repeated request doesn't read
    // the disk either.
    const kept =
      this.#kept.get(key) ??
      this.service.files.save({ owner: this.ids[owner], name, open: false, preview }, [read(file)]);
    this.#kept.set(key, kept);
    return kept;
  }

  async #file(owner: Login, file: string, name: string): Promise<Attachment> {
    const stored = await this.#keep(owner, file, name);
    const { width, height } = this.#facts[file] ?? {};
    // A thing ending in .webm needs a poster beside it: road.webm asks for road-poster.webp, and
    // without that file the whole attachment fails. For other files this is false and poster_url
    // is left out.
    const still =
      file.endsWith(".webm") && (await this.#keep(owner, file.replace(".webm", "-poster.webp"), name));
    return {
      file_url: `s3://${stored.id}`,
      file_name: name,
      file_size: stored.size,
      file_width: width,
      file_height: height,
      file_preview: stored.preview,
      ...(still && { poster_url: `s3://${still.id}` }),
    };
  }

  /**
   * As an arrow function in a field it keeps `this` even when handed on by itself.
   */
  thing = (owner: Login, name: ThingName): Promise<Attachment> =>
    this.#file(owner, THINGS[name].file, THINGS[name].name);

  /** For a playlist. */
  async song(owner: Login, name: ThingName): Promise<NewTrack> {
    // Goes through the normal attachment, so a song that was also sent in a chat by the same owner
    // shares one stored file. The String calls are needed because an Attachment's values are
    // unknown.
    const { file_url, file_name } = await this.thing(owner, name);
    return {
      ...captionOf(String(file_name)),
      file_url: String(file_url),
      duration: this.#facts[THINGS[name].file]?.seconds,
    };
  }

  /** Id of a copy that anybody may load. */
  async openCopy(owner: Login, name: ThingName): Promise<string> {
    const { file } = THINGS[name];
    // Saved apart from #keep, so the owner's closed copy stays closed. Each call stores another
    // file, named after the bundled one.
    const copy = { owner: this.ids[owner], name: file, open: true };
    return (await this.service.files.save(copy, [read(file)])).id;
  }

  /** One of the hundred photos, as a camera names them. */
  photo = (owner: Login, number: number): Promise<Attachment> =>
    this.#file(owner, `photo-${String(number).padStart(2, "0")}.webp`, `IMG_${2041 + number * 3}.webp`);

  /** Somebody's own voice. */
  async voice(owner: Login): Promise<Attachment> {
    // Needs a recording named after the login; for a login without one the read throws and the
    // promise rejects. No poster is wanted here, since #keep is called directly.
    const file = `voice-${owner}.webm`;
    const { id } = await this.#keep(owner, file, "voice.webm");
    return { voice_url: `s3://${id}`, voice_duration: this.#facts[file]?.seconds };
  }

  /** Somebody's own face. */
  async note(owner: Login, pointsDown: boolean): Promise<Attachment> {
    // The direction is not part of the file name, so an owner's notes share one stored file
    // whichever way they point.
    const file = `note-${owner}.webm`;
    const { id } = await this.#keep(owner, file, "video.webm");
    return {
      video_url: `s3://${id}`,
      video_duration: this.#facts[file]?.seconds,
      video_mirror: true,
      video_flip: pointsDown,
    };
  }
}
