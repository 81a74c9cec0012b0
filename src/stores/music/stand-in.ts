/** For tests: the browser's audio element, which plays as far as the test says. */
export class Output extends EventTarget {
  static last: Output;
  paused = true;
  ended = false;
  muted = false;
  src = "";
  duration = 240;
  currentTime = 0;
  playbackRate = 1;
  constructor() {
    super();
    Output.last = this;
  }
  tell = (event: string) => this.dispatchEvent(new Event(event));
  load() {
    this.currentTime = 0;
  }
  removeAttribute() {}
  async play() {
    Object.assign(this, { paused: false, ended: false });
    this.tell("play");
  }
  pause() {
    this.paused = true;
    this.tell("pause");
  }
  runTo(seconds: number) {
    this.currentTime = seconds;
    this.tell("timeupdate");
  }
  /** Sounds for so long, or to its end. */
  sound(seconds: number) {
    if (this.paused) return;
    this.runTo(Math.min(this.duration, this.currentTime + seconds * this.playbackRate));
    if (this.currentTime < this.duration) return;
    Object.assign(this, { paused: true, ended: true });
    this.tell("pause");
    this.tell("ended");
  }
}
