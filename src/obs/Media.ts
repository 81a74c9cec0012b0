/** As loud as this a person speaks. */
const SPEAKING = 0.06;
/** What is left of a level a frame later: a word doesn't end with each of its sounds. */
const FADE = 0.85;
const FFT_SIZE = 512;
/** The byte of silence. */
const MIDDLE = 128;

/** Hears one voice: a stream goes on when its person gets another. */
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
  /** The browser plays no sound before somebody clicks. */
  needClick = false;
  readonly #received = new Map<string, Received>();
  readonly #samples = new Uint8Array(FFT_SIZE);
  #context: AudioContext | null = null;

  constructor(
    /** Whether anybody sees who speaks. */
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
    // a meter hears nothing of a stream that doesn't play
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

  /** Somebody has clicked. */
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
      // a player that is emptied meanwhile fails as well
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
      // there is no sound on this computer: nobody is lit
    }
  }
}
