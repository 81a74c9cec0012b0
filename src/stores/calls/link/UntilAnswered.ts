import { every } from "@/platform/cleanup";
import type { LinkEvents, LinkWord } from "./CallLink";

const REPEAT_MS = 4000;

/** Signals that the peer has to answer. */
const QUESTIONS: readonly LinkWord[] = ["call_accept", "webrtc_offer"];

/**
 * Repeats that a call was taken, or an offer with its candidates, until the peer answers: what is sent while the peer
 * has no connection is lost. A peer that gets both copies answers twice.
 */
export class UntilAnswered {
  #words: Array<Parameters<LinkEvents["say"]>> = [];
  #stop = () => {};

  constructor(private readonly send: LinkEvents["say"]) {}

  say = (word: LinkWord, fields: Record<string, unknown>): void => {
    const isQuestion = QUESTIONS.includes(word);
    if (isQuestion) {
      this.end();
      this.#stop = every(REPEAT_MS, () => {
        for (const said of this.#words) this.send(...said);
      });
    }
    if (isQuestion || this.#words.length > 0) this.#words.push([word, fields]);
    this.send(word, fields);
  };

  end(): void {
    this.#stop();
    this.#words = [];
  }
}
