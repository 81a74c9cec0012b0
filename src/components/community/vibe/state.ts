/*
 * Holds what the viewer sees of one person's score and carries out a raise. The first read fills
 * in the score and the permissions; a raise is shown before the server answers and is then
 * confirmed, corrected or undone. A ref shared by both keeps a late first read from overwriting a
 * raise that is under way.
 */
import { useEffect, useRef, useState } from "react";
import { toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { VibeState } from "@/server/api/records";
import { patchOwnProfile } from "@/stores/profile";

interface Shown {
  vibe: number | null;
  voted: boolean;
  canVote: boolean;
  canAdjust: boolean;
}

/**
 * A missing score is left out, so that merging keeps the one on show, while missing flags become
 * false. canAdjust isn't touched here: only the first read sets it.
 */
const read = ({ vibe, voted, can_vote }: Partial<VibeState>): Partial<Shown> => ({
  ...(typeof vibe === "number" && { vibe }),
  voted: voted === true,
  canVote: can_vote === true,
});

/**
 * Anything can be thrown, so the value is checked before its `state` is used; null means the error
 * brought none.
 */
const stateIn = (error: unknown): Partial<VibeState> | null => {
  const { state } = (error ?? {}) as { state?: unknown };
  return state !== null && typeof state === "object" ? (state as Partial<VibeState>) : null;
};

/** One person's score as the user sees and changes it. */
export function useVibe(profileId: string, own: boolean, initial: number | undefined) {
  const [shown, setShown] = useState<Shown>({
    vibe: initial ?? null,
    voted: false,
    canVote: false,
    canAdjust: false,
  });
  const [isRaising, setRaising] = useState(false);
  const raising = useRef(false);
  const change = (fields: Partial<Shown>) => setShown((now) => ({ ...now, ...fields }));

  useEffect(() => {
    let isHere = true;
    api.getVibe(profileId).then(
      (state) => {
        // Stands before the isHere check, so the stored profile gets the fresh score even if the
        // widget has gone meanwhile.
        if (own && typeof state?.vibe === "number") patchOwnProfile({ vibe: state.vibe });
        // the reply to a running raise will be newer than this one
        if (!isHere || raising.current || !state) return;
        setShown((now) => ({ ...now, ...read(state), canAdjust: state.can_adjust === true }));
      },
      () => {}, // the score of the profile stands, without buttons
    );
    return () => {
      isHere = false;
    };
  }, [profileId, own]);

  const raise = async (anonymous: boolean) => {
    if (raising.current || !shown.canVote) return;
    raising.current = true;
    setRaising(true);
    // Counts the raise at once, so 3 shows as 4, and withdraws the vote so that it can't be
    // offered twice.
    setShown((now) => ({ ...now, vibe: (now.vibe ?? 0) + 1, canVote: false }));
    try {
      const { vibe } = await api.raiseVibe(profileId, anonymous);
      change({ voted: true, ...(typeof vibe === "number" && { vibe }) });
    } catch (error) {
      // A refusal may carry the true state, which then replaces the guess. Without one the guess
      // is undone: 4 goes back to 3 and the vote returns.
      const state = stateIn(error);
      if (state) change(read(state));
      else setShown((now) => ({ ...now, vibe: (now.vibe ?? 1) - 1, canVote: true }));
      toastFailure(error, "Не получилось");
    } finally {
      raising.current = false;
      setRaising(false);
    }
  };

  // the own score comes from the profile: events keep it up to date
  const vibe = own ? (initial ?? shown.vibe) : shown.vibe;
  return { ...shown, vibe, isRaising, raise, setVibe: (next: number) => change({ vibe: next }) };
}
