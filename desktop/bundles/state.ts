import type { OtaManifest } from "@/platform/ota";

/** One client on the disk. */
export interface OtaBundleRef {
  /** Its label, as the manifest named it. */
  version: string;
  build: number;
  dir: string;
  /** Only in `pending`: go back to the client of the installer. */
  builtin?: true;
}

/** What the shell remembers of its clients from run to run. */
export interface OtaState {
  /** The installer's client build for which this was written. */
  builtin: number;
  /** The downloaded client that is served; null for the installer's own. */
  current: OtaBundleRef | null;
  /** What was served before, until the current one has proved itself. */
  previous: OtaBundleRef | null;
  /** Takes over at the next start, or sooner when the client finds a quiet moment. */
  pending: OtaBundleRef | null;
  /** The current one has not yet drawn anything. */
  trial: boolean;
  /** Labels of clients that failed their trial, oldest first: they are not fetched again. */
  failed: string[];
}

/** The client that came with the installer. */
export interface BuiltinBundle {
  version: string;
  build: number;
  dir: string;
}

export type BundleEvent =
  | { kind: "start" }
  /** Switch now: the client says that nobody is in the middle of something. */
  | { kind: "apply" }
  /** The client on trial has drawn itself. */
  | { kind: "drawn" }
  /** The client on trial has not drawn itself, and its time is up. */
  | { kind: "overdue" }
  | { kind: "offer"; manifest: OtaManifest }
  | { kind: "downloaded"; bundle: OtaBundleRef };

export interface Step {
  state: OtaState;
  /** A line for the log. */
  says?: unknown[];
  /** The offered client is worth its download. */
  isWanted?: boolean;
}

const FAILED_KEPT = 10;

const labelOf = ({ version, build }: BuiltinBundle): string => `${version}-${build}`;

export const freshState = (builtin: number): OtaState => ({
  builtin,
  current: null,
  previous: null,
  pending: null,
  trial: false,
  failed: [],
});

/**
 * What becomes of the clients on the disk when something happens. `isUsable` tells whether the files of one are there.
 */
export function nextState(
  state: OtaState,
  builtin: BuiltinBundle,
  event: BundleEvent,
  isUsable: (bundle: OtaBundleRef) => boolean,
): Step {
  const usable = (bundle: OtaBundleRef | null) => (bundle && isUsable(bundle) ? bundle : null);
  switch (event.kind) {
    case "start": {
      if (state.builtin !== builtin.build) {
        const { version, build } = builtin;
        const says = state.current
          ? ["ota: новый установщик — встроенный бандл", { version, build }]
          : undefined;
        return { state: freshState(builtin.build), says };
      }
      if (state.trial && state.current) {
        const says = ["ota: бандл не подтвердил запуск — откат", state.current.version];
        return { state: rollBack(state, usable(state.previous)), says };
      }
      const pending = usable(state.pending);
      if (!pending) return { state: { ...state, pending: null } };
      return { state: takeOver(state, pending), says: ["ota: переключился на", nameOf(pending)] };
    }

    case "apply": {
      const pending = usable(state.pending);
      if (!pending) return { state };
      return { state: takeOver(state, pending), says: ["ota: применён на лету", nameOf(pending)] };
    }

    case "drawn":
      if (!state.trial) return { state };
      return {
        state: { ...state, trial: false, previous: null },
        says: ["ota: работает", state.current?.version],
      };

    case "overdue":
      return { state: state.trial ? rollBack(state, usable(state.previous)) : state };

    case "offer":
      return judge(state, builtin, event.manifest, usable);

    case "downloaded": {
      const says = ["ota: скачан", event.bundle.version, "— применится при следующем запуске"];
      return { state: { ...state, pending: event.bundle }, says };
    }
  }
}

const nameOf = (bundle: OtaBundleRef): string => (bundle.builtin ? "встроенный" : bundle.version);

function takeOver(state: OtaState, pending: OtaBundleRef): OtaState {
  return {
    ...state,
    current: pending.builtin ? null : pending,
    // one that never drew anything is nothing to come back to
    previous: state.trial ? state.previous : state.current,
    pending: null,
    trial: !pending.builtin,
  };
}

function rollBack(state: OtaState, previous: OtaBundleRef | null): OtaState {
  const { current, failed } = state;
  return {
    ...state,
    current: previous,
    previous: null,
    trial: false,
    failed: current
      ? [...failed.filter((version) => version !== current.version), current.version].slice(-FAILED_KEPT)
      : failed,
  };
}

function judge(
  state: OtaState,
  builtin: BuiltinBundle,
  { version, build, min_native }: OtaManifest,
  usable: (bundle: OtaBundleRef | null) => OtaBundleRef | null,
): Step {
  const current = usable(state.current);
  if (version === (current?.version ?? labelOf(builtin)) || state.failed.includes(version)) return { state };
  const least = min_native?.desktop ?? 0;
  if (least > builtin.build) return { state, says: ["ota: бандлу нужна сборка", least] };
  if (build > builtin.build) return { state, isWanted: usable(state.pending)?.version !== version };

  // the offer went back to what the installer brought
  if (!current || current.build <= build || state.pending?.builtin) return { state };
  const marker: OtaBundleRef = {
    version: labelOf(builtin),
    build: builtin.build,
    dir: builtin.dir,
    builtin: true,
  };
  return {
    state: { ...state, pending: marker },
    says: ["ota: при следующем запуске — встроенный бандл"],
  };
}
