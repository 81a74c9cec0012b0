import { every } from "@/platform/cleanup";
import type { LinkEvents, LinkWord } from "./CallLink";

const REPEAT_MS = 4000;

/**
 * Repeats an offer, and the ways that came with it, until there is an answer: whatever is sent while the peer's line is
 * broken is lost. Whoever hears it twice answers twice.
 */
export class UntilAnswered {
  #words: Array<Parameters<LinkEvents["say"]>> = [];
  #stop = () => {};

  constructor(private readonly send: LinkEvents["say"]) {}

  say = (word: LinkWord, fields: Record<string, unknown>): void => {
    if (word === "webrtc_offer") {
      this.end();
      this.#stop = every(REPEAT_MS, () => {
        for (const said of this.#words) this.send(...said);
      });
    }
    if (word === "webrtc_offer" || this.#words.length > 0) this.#words.push([word, fields]);
    this.send(word, fields);
  };

  end(): void {
    this.#stop();
    this.#words = [];
  }
}
