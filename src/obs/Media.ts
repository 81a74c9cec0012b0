/** From this level on a person counts as speaking. */
const SPEAKING = 0.06;
/** Share of the level that is left one frame later: without it the highlight would flicker between syllables. */
const FADE = 0.85;
const FFT_SIZE = 512;
/** The sample value of silence. */
const MIDDLE = 128;

/** Measures one voice track; replaced when the stream gets another one. */
interface Meter {
  voice: MediaStreamTrack;
  source: MediaStreamAudioSourceNode;
  analyser: AnalyserNode;
}

interface Received {
  stream: MediaStream;
  player: HTMLAudioElement;
  level: number;
  meter: Meter | null;
}

/** Plays every stream that has come, and knows who speaks. */
export class Media {
  /** The browser refuses to play sound before a click. */
  needClick = false;
  readonly #received = new Map<string, Received>();
  readonly #samples = new Uint8Array(FFT_SIZE);
  #context: AudioContext | null = null;

  constructor(
    /** Whether the page shows who speaks. */
    private readonly hasMeters: boolean,
    private readonly changed: () => void,
  ) {}

  get count(): number {
    return this.#received.size;
  }

  streamOf = (id: string): MediaStream | null => this.#received.get(id)?.stream ?? null;
  isSpeaking = (id: string): boolean => (this.#received.get(id)?.level ?? 0) > SPEAKING;

  attach(stream: MediaStream): void {
    const known = this.#received.get(stream.id);
    const received = known ?? { stream, player: new Audio(), level: 0, meter: null };
    this.#received.set(stream.id, received);
    // a meter gets no sound from a stream that isn't played
    this.#play(received);
    if (this.hasMeters) this.#listen(received);
    if (!known) {
      stream.onremovetrack = () => {
        const isLive = stream.getTracks().some(({ readyState }) => readyState === "live");
        if (isLive) this.changed();
        else this.detach(stream.id);
      };
    }
    this.changed();
  }

  detach(id: string): void {
    const received = this.#received.get(id);
    if (!received) return;
    this.#received.delete(id);
    received.stream.onremovetrack = null;
    received.player.srcObject = null;
    received.meter?.source.disconnect();
    this.changed();
  }

  clear(): void {
    for (const id of [...this.#received.keys()]) this.detach(id);
  }

  /** Called after a click. */
  playAll(): void {
    this.needClick = false;
    void this.#context?.resume();
    for (const received of this.#received.values()) this.#play(received);
    this.changed();
  }

  /** Once a frame. */
  tick(): void {
    for (const received of this.#received.values()) {
      let peak = 0;
      if (received.meter) {
        received.meter.analyser.getByteTimeDomainData(this.#samples);
        for (const byte of this.#samples) peak = Math.max(peak, Math.abs(byte - MIDDLE));
      }
      received.level = Math.max(peak / MIDDLE, received.level * FADE);
    }
  }

  #play({ stream, player }: Received): void {
    if (stream.getAudioTracks().length === 0 || (player.srcObject && !player.paused)) return;
    player.srcObject = stream;
    player.play().catch((error: unknown) => {
      // removing the stream from a player fails as well, and needs no click
      if ((error as Error).name !== "NotAllowedError") return;
      this.needClick = true;
      this.changed();
    });
  }

  #listen(received: Received): void {
    const [voice] = received.stream.getAudioTracks();
    if (!voice || voice === received.meter?.voice) return;
    received.meter?.source.disconnect();
    received.meter = null;
    try {
      this.#context ??= new AudioContext();
      const analyser = this.#context.createAnalyser();
      analyser.fftSize = FFT_SIZE;
      const source = this.#context.createMediaStreamSource(received.stream);
      source.connect(analyser);
      received.meter = { voice, source, analyser };
    } catch {
      // this computer has no sound: nobody is shown as speaking
    }
  }
}
