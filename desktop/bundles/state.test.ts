/*
 * Drives `nextState` through two tables, with no disk, timers or window. The first checks the
 * whole resulting state and the log line, the second only whether an offer is worth its download.
 * Both lay a row's fields over a fresh state, so a row names just what matters to it. The fixtures
 * are shared between rows, which works because `nextState` copies the state instead of changing
 * it.
 */
import { expect, it } from "vitest";
import type { OtaManifest } from "@/platform/ota";
import { type BundleEvent, freshState, nextState, type OtaBundleRef, type OtaState } from "./state";

/**
 * Build 1096 is the dividing line: an offer above it may be downloaded, one at or below it means
 * going back to the installer's client.
 */
const builtin = { version: "1.1.43", build: 1096, dir: "/app/dist" };
const bundle = (build: number): OtaBundleRef => ({ version: `v${build}`, build, dir: `/ota/${build}` });
/**
 * Must equal, field by field, what `judge` builds from `builtin`, label included: "1.1.43" and
 * 1096 give "1.1.43-1096".
 */
const marker: OtaBundleRef = { version: "1.1.43-1096", build: 1096, dir: "/app/dist", builtin: true };
/**
 * The address and digest stay empty because `nextState` reads neither. `fields` comes last, so a
 * row can replace the label or add `min_native`.
 */
const offer = (build: number, fields: Partial<OtaManifest> = {}): BundleEvent => ({
  kind: "offer",
  manifest: { version: `v${build}`, build, url: "", sha256: "", ...fields },
});
const [old, running, newer, lost] = [bundle(1098), bundle(1099), bundle(1100), bundle(404)];
/**
 * As many as the list of failures keeps: adding "v1099" makes eleven, and "bad0" drops out.
 */
const ten = Array.from({ length: 10 }, (_, index) => `bad${index}`);

const start: BundleEvent = { kind: "start" };
const apply: BundleEvent = { kind: "apply" };
const drawn: BundleEvent = { kind: "drawn" };
const overdue: BundleEvent = { kind: "overdue" };
const onTrial = { current: running, previous: old, trial: true };

/** Situation, what was so, what happens, what changes, what the log says. */
type Row = [string, Partial<OtaState>, BundleEvent, Partial<OtaState>, string?];
/**
 * The fourth column holds only the fields that change; `{}` means that the state stays as it was.
 * A client that fails again moves to the end of the list instead of appearing twice: ["v1099",
 * "bad"] becomes ["bad", "v1099"].
 */
const rows: Row[] = [
  [
    "a new installer forgets everything",
    { builtin: 1090, ...onTrial, pending: newer, failed: ["bad"] },
    start,
    { builtin: 1096, current: null, previous: null, pending: null, trial: false, failed: [] },
    "ota: новый установщик — встроенный бандл",
  ],
  ["the first start says nothing", { builtin: Number.NaN }, start, { builtin: 1096 }],
  [
    "what waits takes over on trial",
    { current: old, pending: newer },
    start,
    { current: newer, previous: old, pending: null, trial: true },
    "ota: переключился на v1100",
  ],
  [
    "the installer's own needs no trial",
    { current: running, pending: marker },
    start,
    { current: null, previous: running, pending: null },
    "ota: переключился на встроенный",
  ],
  ["files that are gone don't take over", { current: old, pending: lost }, start, { pending: null }],
  [
    "the shell stopped during a trial: what waits has its turn at the next start",
    { ...onTrial, pending: newer, failed: ["v1099", "bad"] },
    start,
    { current: old, previous: null, trial: false, failed: ["bad", "v1099"] },
    "ota: бандл не подтвердил запуск — откат v1099",
  ],
  [
    "a live switch",
    { current: old, pending: newer },
    apply,
    { current: newer, previous: old, pending: null, trial: true },
    "ota: применён на лету v1100",
  ],
  [
    "a live switch during a trial comes back to what had proved itself",
    { ...onTrial, pending: newer },
    apply,
    { current: newer, previous: old, pending: null },
    "ota: применён на лету v1100",
  ],
  ["a live switch to nothing", { current: old, pending: lost }, apply, {}],
  ["a client that drew itself", onTrial, drawn, { previous: null, trial: false }, "ota: работает v1099"],
  ["nothing to prove", { current: running, previous: old }, drawn, {}],
  [
    "a client that draws nothing gives way, and the oldest failure is forgotten",
    { ...onTrial, failed: ten },
    overdue,
    { current: old, previous: null, trial: false, failed: [...ten.slice(1), "v1099"] },
  ],
  [
    "to the installer's own when the files before are gone",
    { ...onTrial, previous: lost },
    overdue,
    { current: null, previous: null, trial: false, failed: ["v1099"] },
  ],
  [
    "an offer that went back to the installer's client",
    { current: running, pending: newer },
    offer(1096),
    { pending: marker },
    "ota: при следующем запуске — встроенный бандл",
  ],
  ["the same again", { current: running, pending: marker }, offer(1090), {}],
  ["an old offer, with the installer's client running", {}, offer(1090), {}],
  [
    "an offer for newer shells",
    {},
    offer(1100, { min_native: { desktop: 2000 } }),
    {},
    "ota: бандлу нужна сборка 2000",
  ],
  [
    "a download waits for the next start",
    { pending: marker },
    { kind: "downloaded", bundle: newer },
    { pending: newer },
    "ota: скачан v1100 — применится при следующем запуске",
  ],
];

/**
 * Stands in for the look at the disk: only the files of `lost` count as gone.
 */
const usable = ({ dir }: OtaBundleRef) => dir !== lost.dir;

it.each(rows)("%s", (_, before, event, changes, line) => {
  // Starting from the installer's own build keeps a "start" event from wiping the state, unless
  // the row sets another `builtin`.
  const state = { ...freshState(builtin.build), ...before };
  const { state: next, says } = nextState(state, builtin, event, usable);
  expect(next).toEqual({ ...state, ...changes });
  // Objects such as the new installer's version and build are left out, and the rest is joined by
  // spaces. Without a log line this stays undefined, like the missing fifth column.
  const texts = says?.filter((part) => typeof part !== "object").join(" ");
  expect(texts).toBe(line);
});

// The label settles whether an offer is already known, the build whether it is newer than the
// installer's. With `lost` as current, "v404" is compared with "1.1.43-1096" instead, so the same
// client is fetched again.
it.each<[string, Partial<OtaState>, BundleEvent, boolean]>([
  ["a newer one", {}, offer(1100), true],
  ["one between the installer's and the running one", { current: newer }, offer(1098), true],
  ["the running one", { current: running }, offer(1099), false],
  ["the running one, whose files are gone", { current: lost }, offer(1100, { version: "v404" }), true],
  ["the installer's own label", {}, offer(1100, { version: "1.1.43-1096" }), false],
  ["one that failed", { failed: ["v1100"] }, offer(1100), false],
  ["one that waits already", { pending: newer }, offer(1100), false],
])("fetches what is worth it: %s", (_, before, event, isWanted) => {
  const state = { ...freshState(builtin.build), ...before };
  // `isWanted` is absent when an offer is turned down early, and that counts as no.
  expect(nextState(state, builtin, event, usable).isWanted ?? false).toBe(isWanted);
});
