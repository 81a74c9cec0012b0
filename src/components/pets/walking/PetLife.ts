import { after, Cleanup, every, listen } from "@/platform/cleanup";
import type { PetPack, PetPoseChoice } from "@/stores/pet-packs";
import { choosePlace, choosePose, within } from "./choosing";
import { HOP_MS, type PetSprite } from "./PetSprite";
import {
  bandOf,
  bubbleOf,
  type Feed,
  findPetPerches,
  type PetPerch,
  type PetSize,
  petPerches,
} from "./perches";

const FIRST_MS = 600;
const NO_ROOM_MS = 2500;
const LOOK_EVERY_MS = 700;
/** Counted from the start of a hop: when the next pose begins, and when the pet follows its message again. */
const LANDED_MS = 560;
const FOLLOWS_AGAIN_MS = 590;
/** For so long after a move, scrolling doesn't send the pet on: it must arrive first. */
const REST_MS = 650;
const REAPPEAR_MS = 260;
const USUAL_SPEED = 34;
const SHORTEST_WALK_PX = 6;

/** A new mood waits for so long: eating or purring is played to its end. */
const NEW_MOOD_MS = 3300;

export interface Pet {
  id: string;
  ownerId: string;
  mood: string;
  isGroup: boolean;
  /** Somebody wants less motion: it changes places unseen and never walks. */
  isStill: boolean;
}

/** What a pet does by itself: it rests in a pose, walks along its message or hops to another, and stays on screen. */
export class PetLife {
  readonly #size: PetSize;
  #cleanup = new Cleanup();
  #mood: string;
  #perch: PetPerch | null = null;
  #isShown = false;
  /** The pose that comes back after the reaction to a touch. */
  #settled = "sit";
  #movedAt = Number.NEGATIVE_INFINITY;
  #followsFrom = 0;
  #band = { top: 0, bottom: 0 };
  #stopTick = () => {};
  #stopSettling = () => {};
  #stopReaction = () => {};
  #stopFollowing = () => {};

  constructor(
    private readonly feed: Feed,
    private readonly sprite: PetSprite,
    private readonly pack: PetPack,
    private readonly pet: Pet,
    private readonly show: (pose: string) => void,
  ) {
    const [width, height] = pack.canvas;
    this.#mood = pet.mood;
    this.#size = { height: height * pack.scale * 0.8, halfWidth: (width * pack.scale) / 2 };
  }

  /** Nothing runs while nobody can see the page. */
  start(): () => void {
    const follow = () => {
      this.#rest();
      if (document.visibilityState === "visible") this.#live();
    };
    const stopListening = listen(document, "visibilitychange", follow);
    follow();
    return () => {
      stopListening();
      this.#rest();
      this.#leave();
    };
  }

  /** Gives the pet a new mood; it stays where it is. */
  feel(mood: string): void {
    if (mood === this.#mood) return;
    this.#mood = mood;
    if (this.#isShown) this.#tickIn(NEW_MOOD_MS);
  }

  /** Shows the reaction to a touch, then the former pose. A walking pet stops. */
  react(pose: string, ms: number): void {
    this.#stopReaction();
    if (this.#settled === "walk") {
      this.#stopSettling();
      this.#settled = "sit";
      this.sprite.moveTo(this.sprite.x);
    }
    this.#tickIn(ms + FIRST_MS);
    this.show(pose);
    this.#stopReaction = after(ms, () => this.show(this.#settled));
  }

  #live(): void {
    const { scroller, list, layer } = this.feed;
    this.#tickIn(FIRST_MS);
    this.#cleanup.add(every(LOOK_EVERY_MS, this.#look));
    let frame = 0;
    const onScroll = () => {
      frame ||= requestAnimationFrame(() => {
        frame = 0;
        this.#keepInSight();
      });
    };
    this.#cleanup.add(listen(scroller, "scroll", onScroll, { passive: true }));
    this.#cleanup.add(() => cancelAnimationFrame(frame));
    // an observer reports before the next paint: the pet is never seen beside its message
    const sizes = new ResizeObserver(this.#followClosely);
    sizes.observe(list);
    sizes.observe(layer);
    this.#cleanup.add(() => sizes.disconnect());
  }

  #rest(): void {
    this.#cleanup.run();
    this.#stopTick();
    this.#stopSettling();
    this.#stopReaction();
    this.#stopFollowing();
  }

  #tickIn(ms: number): void {
    this.#stopTick();
    this.#stopTick = after(ms, this.#tick);
  }

  /** Where the pet could stand; messages with another pet are left out. */
  #perches(): PetPerch[] {
    this.#band = bandOf(this.feed.scroller);
    const { id, ownerId } = this.pet;
    return findPetPerches(this.feed, ownerId, this.#size, (row) => (petPerches.get(row) ?? id) === id);
  }

  #claim(perch: PetPerch): void {
    if (this.#perch?.row !== perch.row) this.#release();
    petPerches.set(perch.row, this.pet.id);
    this.#perch = perch;
  }

  #release(): void {
    const row = this.#perch?.row;
    if (row && petPerches.get(row) === this.pet.id) petPerches.delete(row);
    this.#perch = null;
  }

  #hide(): void {
    this.#isShown = false;
    this.sprite.show(false);
  }

  #leave(): void {
    this.#release();
    this.#hide();
  }

  /** Chooses what to do next, and where. */
  #tick = (): void => {
    const [first, ...others] = this.#perches();
    if (!first) {
      this.#leave();
      this.#tickIn(NO_ROOM_MS);
      return;
    }
    const choice = choosePose({ ...this.pet, mood: this.#mood, pack: this.pack });
    const perches = [first, ...others] as const;
    const held = this.#isShown && perches.find(({ row }) => row === this.#perch?.row);
    const current = held ? { perch: held, x: this.sprite.x } : null;
    const { perch, x } = choosePlace(choice, perches, current);
    const ms = this.#go(perch, x, current, choice);
    this.#tickIn(ms + 1000 * (choice.min + Math.random() * (choice.max - choice.min)));
  };

  /** Gives how long it takes to get there. */
  #go(
    perch: PetPerch,
    x: number,
    current: { perch: PetPerch; x: number } | null,
    { pose }: Pick<PetPoseChoice, "pose">,
  ): number {
    const settled = pose === "walk" ? "sit" : pose;
    if (!current || this.pet.isStill) {
      this.#claim(perch);
      this.#appear(x, settled);
      return 0;
    }
    if (current.perch.row !== perch.row) {
      this.#hopTo(perch, x, 34, settled);
      return HOP_MS;
    }
    this.#claim(perch);
    this.sprite.takeTaps(perch.free);
    const distance = Math.abs(x - current.x);
    if (distance <= SHORTEST_WALK_PX) {
      this.#settle(settled);
      return 0;
    }
    const ms = (1000 * distance) / (this.pack.poses.walk?.speed || USUAL_SPEED);
    this.sprite.face(x < current.x);
    this.sprite.moveTo(x, ms);
    this.#settled = "walk";
    this.#showSettled();
    this.#settleIn(ms, settled);
    return ms;
  }

  #appear(x: number, pose: string): void {
    if (!this.#perch) return;
    this.#movedAt = performance.now();
    this.sprite.face(false);
    this.sprite.moveTo(x);
    this.sprite.standAt(this.#perch.top);
    this.#isShown = true;
    this.sprite.show(true);
    this.sprite.takeTaps(this.#perch.free);
    this.#settle(pose);
  }

  #hopTo(perch: PetPerch, x: number, height: number, pose: string): void {
    this.#claim(perch);
    const now = performance.now();
    this.#movedAt = now;
    this.#followsFrom = now + FOLLOWS_AGAIN_MS;
    // no taps during the hop: they belong to the messages below
    this.sprite.takeTaps(0);
    this.sprite.face(x < this.sprite.x);
    this.sprite.moveTo(x, HOP_MS);
    this.sprite.standAt(perch.top, HOP_MS);
    this.sprite.hop(height);
    this.#settled = "walk";
    this.#showSettled();
    this.#settleIn(LANDED_MS, pose, () => this.sprite.takeTaps(this.#isShown ? perch.free : 0));
  }

  #settleIn(ms: number, pose: string, then = () => {}): void {
    this.#stopSettling();
    this.#stopSettling = after(ms, () => {
      this.#settle(pose);
      then();
    });
  }

  #settle(pose: string): void {
    this.#stopSettling();
    this.#settled = pose;
    this.#showSettled();
  }

  #showSettled(): void {
    this.#stopReaction();
    this.show(this.#settled);
  }

  /** Where the message's edge is now; null when the message is gone. */
  #edge(): number | null {
    const bubble = this.#perch?.row.isConnected && bubbleOf(this.#perch.row);
    if (!bubble) return null;
    return bubble.getBoundingClientRect().top - this.feed.layer.getBoundingClientRect().top;
  }

  #follow(): void {
    if (!this.#perch || performance.now() < this.#followsFrom) return;
    const edge = this.#edge();
    if (edge === null) {
      this.#leave();
      this.#tickIn(FIRST_MS);
    } else if (Math.abs(edge - this.sprite.y) > 0.5) this.sprite.standAt(edge);
  }

  /** After a change of the feed: follows the message for a while, then checks that there is still room. */
  #followClosely = (): void => {
    this.#follow();
    this.#stopFollowing();
    const until = performance.now() + LOOK_EVERY_MS;
    let frame = 0;
    const again = () => {
      this.#follow();
      if (performance.now() < until) frame = requestAnimationFrame(again);
      else this.#reconsider();
    };
    frame = requestAnimationFrame(again);
    this.#stopFollowing = () => cancelAnimationFrame(frame);
  };

  /** Something else may stand here by now, such as a reaction that wants to be tapped. */
  #reconsider(): void {
    if (!this.#isShown || !this.#perch || performance.now() < this.#followsFrom) return;
    const { row } = this.#perch;
    const perch = this.#perches().find((one) => one.row === row);
    const x = this.sprite.x;
    if (perch && within(perch, x) === x) {
      this.#perch = perch;
      this.sprite.takeTaps(perch.free);
    } else {
      this.sprite.takeTaps(0);
      this.#tick();
    }
    this.#keepInSight();
  }

  #look = (): void => {
    this.#follow();
    this.#band = bandOf(this.feed.scroller);
    this.#keepInSight();
  };

  /** A pet whose message leaves the screen goes to the nearest one that stays. */
  #keepInSight = (): void => {
    if (!this.#isShown || !this.#perch || performance.now() - this.#movedAt < REST_MS) return;
    const edge = this.#edge();
    if (edge === null) return;
    const top = edge + this.feed.layer.getBoundingClientRect().top;
    if (top - 0.6 * this.#size.height < this.#band.top) this.#drive(true);
    else if (top > this.#band.bottom - 10) this.#drive(false);
  };

  #drive(isDown: boolean): void {
    const { y } = this.sprite;
    const near = this.#perches()
      .filter(({ row, top }) => row !== this.#perch?.row && (isDown ? top > y : top < y))
      .sort((a, b) => Math.abs(a.top - y) - Math.abs(b.top - y))[0];
    if (!near) {
      this.#leave();
      this.#tickIn(FIRST_MS);
      return;
    }
    const x = within(near, this.sprite.x);
    const pose = this.#settled === "walk" ? "sit" : this.#settled;
    const isFar = Math.abs(near.top - y) > 0.8 * (this.#band.bottom - this.#band.top);
    if (!this.pet.isStill && !isFar) {
      this.#hopTo(near, x, 30, pose);
      return;
    }
    this.#claim(near);
    this.#movedAt = performance.now();
    this.#hide();
    this.#stopSettling();
    this.#stopSettling = after(REAPPEAR_MS, () => this.#appear(x, pose));
  }
}
