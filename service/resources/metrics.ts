/*
 * Measures the running service and reports it to administrators. A timer stores one snapshot a
 * minute of people online, processor and memory, and joins those older than a day by the hour. A
 * metrics request gathers the sent messages once and hands them to the totals, the timeline, the
 * days and the hours, which are counted anew from the stored collections; the live processor
 * figure comes from the sampler. Time is cut into steps shifted by the caller's offset, so that
 * days and hours begin as they do for the caller. A second route counts registrations between two
 * days.
 */
import { readdir, stat, statfs } from "node:fs/promises";
import os from "node:os";
import { join } from "node:path";
import type {
  DayPoint,
  MetricsReport,
  OnlineUser,
  RegistrationsReport,
  TimelinePoint,
} from "@/server/api/records";
import { faceOf } from "../chatting/people";
import { type KeptMessage, messagesOf, rooms } from "../chatting/rooms";
import { type Api, callerOf, refuse, type Service } from "../context";
import { accountsOf, publicProfile, requireAdmin } from "../profiles";
import type { Account } from "../records";
import type { Collection } from "../store";
import { callsSince } from "./calls";

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
const DAY_MS = 24 * HOUR_MS;
/** How far back each period goes, and how much time one point of it covers. */
const PERIODS = new Map([
  ["24h", { spanMs: DAY_MS, stepMs: 5 * MINUTE_MS }],
  ["7d", { spanMs: 7 * DAY_MS, stepMs: HOUR_MS }],
  ["30d", { spanMs: 30 * DAY_MS, stepMs: 3 * HOUR_MS }],
]);
/** Longer ranges of registrations are counted by months. */
const MOST_DAYS = 92;
/**
 * How many people the rating holds at most.
 */
const RATED = 100;

/** What was counted at one minute, or over the hour that begins then. */
export interface Snapshot {
  /** The time in milliseconds. */
  id: string;
  /**
   * A whole count in a one-minute snapshot; after joining it is a mean and may be a fraction.
   */
  online: number;
  /**
   * The highest count at one minute. Joining takes the maximum, so a short rush survives the
   * averaging of online.
   */
  peak: number;
  /**
   * Percent of all cores together; null when it was not known at the time.
   */
  cpu: number | null;
  /**
   * Percent of the machine's memory in use.
   */
  mem: number;
  /** Minutes in it. */
  minutes: number;
}

export const snapshotsOf = (service: Service): Collection<Snapshot> =>
  service.store.collection<Snapshot>("snapshots");

/**
 * The id doubles as the time, so a snapshot's id must stay a plain number of milliseconds.
 */
const timeOf = ({ id }: Snapshot): number => Number(id);
const average = (values: number[]): number | null =>
  values.length === 0 ? null : values.reduce((sum, value) => sum + value, 0) / values.length;
/**
 * One decimal is kept: 12.345 becomes 123.45, then 123, then 12.3. Null stays null, so a gap in
 * the chart does not turn into a zero.
 */
const rounded = (value: number | null): number | null =>
  value === null ? null : Math.round(value * 10) / 10;
/**
 * Math.max of nothing is -Infinity, hence the null for an empty list.
 */
const highest = (values: number[]): number | null => (values.length === 0 ? null : Math.max(...values));
const known = (values: Array<number | null>): number[] => values.filter((value) => value !== null);

/** One snapshot of several; each counts for its minutes. */
export function joinSnapshots(at: number, parts: readonly Snapshot[]): Snapshot {
  // There must be at least one part: with none, the means would be 0 / 0 and the peak -Infinity.
  // Both callers see to that.
  const minutes = parts.reduce((sum, part) => sum + part.minutes, 0);
  // Weighted by minutes: 4 online for 1 minute and 10 online for 2 minutes give (4 + 20) / 3 = 8.
  const mean = (read: (part: Snapshot) => number) =>
    parts.reduce((sum, part) => sum + read(part) * part.minutes, 0) / minutes;
  return {
    id: String(at),
    online: mean(({ online }) => online),
    peak: Math.max(...parts.map(({ peak }) => peak)),
    cpu: average(known(parts.map(({ cpu }) => cpu))),
    mem: mean(({ mem }) => mem),
    minutes,
  };
}

/** Processor time of all cores so far. */
function readCpu(): { busy: number; all: number } {
  let all = 0;
  let idle = 0;
  // The system's counters only add up, so one reading says little; the load is found from the
  // difference between two of them.
  for (const { times } of os.cpus()) {
    idle += times.idle;
    all += Object.values(times).reduce((sum, time) => sum + time, 0);
  }
  return { busy: all - idle, all };
}

const memoryShare = (): number => (1 - os.freemem() / os.totalmem()) * 100;

/** Counts once a minute; what is older than a day is kept by the hour. */
class Sampler {
  /** Percent over the last minute; null until it has passed. */
  cpu: number | null = null;
  /**
   * The first reading is taken at the start, so that the first tick already has something to
   * subtract.
   */
  #before = readCpu();
  readonly #timer: NodeJS.Timeout;

  constructor(private readonly service: Service) {
    this.#timer = setInterval(() => this.#sample(), MINUTE_MS);
    // The timer alone does not keep the process running.
    this.#timer.unref();
    service.on("closing", () => clearInterval(this.#timer));
  }

  /**
   * Takes the load from the growth of both counters since the last tick. If all grew by 240000 ms
   * on four cores and busy by 60000, the load is 25 percent.
   */
  #sample(): void {
    const now = readCpu();
    const all = now.all - this.#before.all;
    // When the counters have not moved, the last figure stays, which also avoids dividing by zero.
    this.cpu = all > 0 ? ((now.busy - this.#before.busy) / all) * 100 : this.cpu;
    this.#before = now;
    const online = onlineNow(this.service);
    const mem = memoryShare();
    const id = String(Date.now());
    // At a single minute the peak equals the count; the two part ways only when snapshots are
    // joined.
    snapshotsOf(this.service).put({ id, online, peak: online, cpu: this.cpu, mem, minutes: 1 });
    this.#thin();
  }

  #thin(): void {
    const snapshots = snapshotsOf(this.service);
    const hours = new Map<number, Snapshot[]>();
    // Rounded down to a whole hour: at 15:20 the limit is 15:00 of the day before. An hour is thus
    // joined only when all of it is over a day old, and the 24h timeline still finds minute
    // snapshots for its five-minute steps.
    const limit = Math.floor((Date.now() - DAY_MS) / HOUR_MS) * HOUR_MS;
    // A snapshot of 60 minutes or more is finished. An hour with fewer, say because the service
    // was down, is picked up again on each tick and left alone below.
    for (const part of snapshots.filter((part) => timeOf(part) < limit && part.minutes < 60)) {
      const hour = Math.floor(timeOf(part) / HOUR_MS) * HOUR_MS;
      hours.set(hour, [...(hours.get(hour) ?? []), part]);
    }
    for (const [hour, parts] of hours) {
      // A lone snapshot has nothing to be joined with, and writing it anew every minute would be
      // needless work.
      if (parts.length === 1) continue;
      // The parts go before the joined one is stored, since a part taken exactly on the hour has
      // the same id; the other way round, the result would be removed with it.
      for (const { id } of parts) snapshots.remove(id);
      snapshots.put(joinSnapshots(hour, parts));
    }
  }
}

const people = (service: Service): Account[] => accountsOf(service).filter(({ profile }) => !profile.is_bot);

/**
 * Presences joined with their accounts; bots and users whose account is gone drop out.
 */
const presentPeople = (service: Service) =>
  service.live.present().flatMap((presence) => {
    const account = accountsOf(service).get(presence.userId);
    return account && !account.profile.is_bot ? [{ ...presence, account }] : [];
  });

/**
 * Only active people count as online. Those who are connected but idle appear in the list of users
 * and in the number of connected.
 */
const onlineNow = (service: Service): number => presentPeople(service).filter(({ active }) => active).length;

const roleOf = ({ profile }: Account): string => (profile.is_admin ? "admin" : "user");

function onlineUsers(service: Service): OnlineUser[] {
  // Active people come first, and within each group those who have been there longest.
  return presentPeople(service)
    .sort((a, b) => Number(b.active) - Number(a.active) || a.since - b.since)
    .map(({ account, active, devices, since }) => {
      const { id, username, avatar_url, aura_color, aura_text, hide_online } = account.profile;
      return {
        ...{ id, username, avatar_url, aura_color, aura_text, active, devices },
        hidden: hide_online === true,
        role: roleOf(account),
        online_s: Math.floor((Date.now() - since) / 1000),
      };
    });
}

/** Everything but the uploaded files. */
async function databaseSize(service: Service): Promise<number> {
  const entries = await readdir(service.store.folder, { recursive: true, withFileTypes: true });
  const sizes = entries
    .filter((entry) => entry.isFile() && entry.name.endsWith(".json"))
    // a file may be replaced at this very moment
    .map((entry) =>
      stat(join(entry.parentPath ?? entry.path, entry.name)).then(
        ({ size }) => size,
        () => 0,
      ),
    );
  // The files are measured in parallel, and one that cannot be read adds 0 instead of failing the
  // whole report.
  return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0);
}

async function liveFigures(service: Service, sampler: Sampler): Promise<MetricsReport["live"]> {
  const users_online = onlineUsers(service);
  const disk = await statfs(service.store.folder);
  // The oldest snapshot tells since when there are figures. Once its hour is joined it takes the
  // time of the hour's start, so a first sample at 10:20 later shows as 10:00.
  const times = snapshotsOf(service).all().map(timeOf);
  return {
    online: users_online.filter(({ active }) => active).length,
    connected: users_online.length,
    sockets: service.live.present().reduce((sum, { sockets }) => sum + sockets, 0),
    users_online,
    db_size: await databaseSize(service),
    rss: process.memoryUsage().rss,
    uptime_s: Math.floor(process.uptime()),
    cores: os.cpus().length,
    load: os.loadavg(),
    cpu: sampler.cpu,
    mem_used: os.totalmem() - os.freemem(),
    mem_total: os.totalmem(),
    disk_used: (disk.blocks - disk.bfree) * disk.bsize,
    disk_total: disk.blocks * disk.bsize,
    sampling_since: times.length > 0 ? new Date(times.reduce((a, b) => Math.min(a, b))).toISOString() : null,
  };
}

/**
 * A message cut down to its sender and its time in milliseconds, so that dates are parsed once for
 * all the counts.
 */
type Sent = Pick<KeptMessage, "sender_id"> & { at: number };

/** What people and bots wrote, without what was taken back for everybody. */
const sentMessages = (service: Service): Sent[] =>
  rooms(service)
    .all()
    .flatMap((room) => messagesOf(service, room).all())
    .filter(({ deleted }) => !deleted)
    .map(({ sender_id, created_at }) => ({ sender_id, at: Date.parse(created_at) }));

function totalFigures(service: Service, sent: readonly Sent[]): MetricsReport["totals"] {
  const now = Date.now();
  const everybody = people(service);
  const snapshots = snapshotsOf(service).all();
  const joined = (ms: number) =>
    everybody.filter(({ profile }) => Date.parse(profile.created_at ?? "") > now - ms).length;
  // Whoever is online now counts as seen, whatever last_seen says.
  const seen = (ms: number) =>
    everybody.filter(
      ({ id, profile }) => service.isOnline(id) || Date.parse(profile.last_seen ?? "") > now - ms,
    ).length;
  const kinds = rooms(service)
    .all()
    .map(({ kind }) => kind);
  // Of equal peaks the one met first in the collection is kept; null when there are no snapshots
  // yet.
  const record = snapshots.reduce<Snapshot | null>(
    (best, next) => (best && best.peak >= next.peak ? best : next),
    null,
  );
  return {
    users: everybody.length,
    users_24h: joined(DAY_MS),
    users_7d: joined(7 * DAY_MS),
    seen_24h: seen(DAY_MS),
    seen_7d: seen(7 * DAY_MS),
    seen_30d: seen(30 * DAY_MS),
    messages_24h: sent.filter(({ at }) => at > now - DAY_MS).length,
    messages: sent.length,
    peak_24h: Math.max(
      onlineNow(service),
      ...snapshots.filter((part) => timeOf(part) > now - DAY_MS).map(({ peak }) => peak),
    ),
    peak_all: record?.peak ?? null,
    peak_all_at: record && new Date(timeOf(record)).toISOString(),
    chats_direct: kinds.filter((kind) => kind === "direct" || kind === "secret").length,
    chats_group: kinds.filter((kind) => kind === "group").length,
    channels: kinds.filter((kind) => kind === "channel").length,
    calls_24h: callsSince(service, new Date(now - DAY_MS).toISOString()),
    bots: accountsOf(service).all().length - everybody.length,
  };
}

/** Sorts things into equal spans of time; each is named by when it begins. */
function groupByTime<T>(
  things: readonly T[],
  read: (thing: T) => number,
  begin: (time: number) => number,
): Map<number, T[]> {
  const groups = new Map<number, T[]>();
  for (const thing of things) {
    // The start itself is the key, so a reader must look groups up by times made with the same
    // begin function and offset.
    const start = begin(read(thing));
    const group = groups.get(start);
    if (group) group.push(thing);
    else groups.set(start, [thing]);
  }
  return groups;
}

/** When the step that holds a time begins, for somebody in a time zone so far from UTC. */
const beginOf = (stepMs: number, offsetMs: number) => (time: number) =>
  Math.floor((time + offsetMs) / stepMs) * stepMs - offsetMs;

function timelineOf(
  service: Service,
  sent: readonly Sent[],
  { spanMs, stepMs }: { spanMs: number; stepMs: number },
  offsetMs: number,
): TimelinePoint[] {
  const begin = beginOf(stepMs, offsetMs);
  const snapshots = groupByTime(snapshotsOf(service).all(), timeOf, begin);
  const messages = groupByTime(sent, ({ at }) => at, begin);
  // The step that is still running; it becomes the last point.
  const last = begin(Date.now());
  // One point per step, with or without data: a day of five-minute steps gives 288, a week of
  // hours 168, thirty days of three hours 240.
  return Array.from({ length: spanMs / stepMs }, (_, i) => {
    // With 288 points, i = 0 gives the step that begins 23 h 55 min before the last, and i = 287
    // gives the last itself.
    const t = last - spanMs + (i + 1) * stepMs;
    const parts = snapshots.get(t) ?? [];
    // Steps without snapshots stay null, which tells "not measured" from "nobody online". Messages
    // are simply 0 there.
    const step = parts.length > 0 ? joinSnapshots(t, parts) : null;
    return {
      t,
      online_avg: rounded(step?.online ?? null),
      online_max: step?.peak ?? null,
      cpu: rounded(step?.cpu ?? null),
      mem: rounded(step?.mem ?? null),
      messages: messages.get(t)?.length ?? 0,
    };
  });
}

function dailyOf(service: Service, sent: readonly Sent[], offsetMs: number): DayPoint[] {
  // Days begin at the caller's midnight: with an offset of three hours, 22:30 UTC is already 01:30
  // of the next day there, and that day begins at 21:00 UTC.
  const begin = beginOf(DAY_MS, offsetMs);
  const everybody = people(service);
  // Senders are checked against this set, so that bots and deleted accounts are not counted as
  // writers.
  const ids = new Set(everybody.map(({ id }) => id));
  const joined = groupByTime(everybody, ({ profile }) => Date.parse(profile.created_at ?? ""), begin);
  const written = groupByTime(sent, ({ at }) => at, begin);
  const snapshots = groupByTime(snapshotsOf(service).all(), timeOf, begin);
  const today = begin(Date.now());
  return Array.from({ length: 30 }, (_, i) => {
    // Thirty days with today as the last: i = 29 is today, i = 0 is 29 days ago.
    const t = today - (29 - i) * DAY_MS;
    const writers = (written.get(t) ?? []).map(({ sender_id }) => sender_id ?? "");
    return {
      t,
      registrations: joined.get(t)?.length ?? 0,
      writers: new Set(writers.filter((id) => ids.has(id))).size,
      peak_online: highest((snapshots.get(t) ?? []).map(({ peak }) => peak)),
    };
  });
}

function hoursOf(sent: readonly Sent[], offsetMs: number): MetricsReport["hours"] {
  const counts = Array.from({ length: 24 }, () => 0);
  for (const { at } of sent) {
    if (at < Date.now() - 30 * DAY_MS) continue;
    // The time is shifted first and then read as UTC, so the server's own time zone plays no part:
    // 22:30 UTC with an offset of three hours counts for hour 1.
    const hour = new Date(at + offsetMs).getUTCHours();
    counts[hour] = (counts[hour] ?? 0) + 1;
  }
  return counts.map((messages, hour) => ({ hour, messages }));
}

/**
 * People with a vibe of 0 are left out, while negative ones stay and sort last. The cut comes
 * after sorting, so it drops the lowest.
 */
const ratingOf = (service: Service): MetricsReport["vibe_top"] =>
  people(service)
    .map((account) => {
      const { vibe = 0 } = publicProfile(service, account);
      return { ...faceOf(service, account.id), role: roleOf(account), vibe };
    })
    .filter(({ vibe }) => vibe !== 0)
    .sort((a, b) => b.vibe - a.vibe)
    .slice(0, RATED);

const DATE = /^\d{4}-\d{2}-\d{2}$/;

/** New people from one local day to another, both included. */
function registrationsOf(service: Service, from: string, to: string, offsetMs: number): RegistrationsReport {
  // Checks the shape alone; a date such as 2024-13-01 gets through and is caught below, when its
  // number of days turns out to be NaN.
  if (!DATE.test(from) || !DATE.test(to)) refuse(400, "Недопустимое значение");
  const joined = people(service)
    .map(({ profile }) => ({ username: profile.username, created_at: profile.created_at ?? "" }))
    .filter(({ created_at }) => created_at !== "")
    .sort((a, b) => (a.created_at < b.created_at ? 1 : -1));
  const dayOf = (time: string) => new Date(Date.parse(time) + offsetMs).toISOString().slice(0, 10);
  const oldest = joined.at(-1);
  // The range is narrowed to the days between the first registration and today. This bounds the
  // loop below and comes before the choice of unit, so a wide request for a young service is still
  // counted by days.
  const first = oldest && dayOf(oldest.created_at) > from ? dayOf(oldest.created_at) : from;
  const today = dayOf(new Date().toISOString());
  const last = to < today ? to : today;
  const users = joined.filter(({ created_at }) => {
    const day = dayOf(created_at);
    return day >= first && day <= last;
  });
  const start = Date.parse(first);
  // Both ends count: March 1 to March 3 is 2 + 1 = 3 days. A range that ends before it begins
  // gives 0 and an empty list.
  const days = Math.max(0, (Date.parse(last) - start) / DAY_MS + 1);
  if (Number.isNaN(days)) refuse(400, "Недопустимое значение");
  const unit = days > MOST_DAYS ? "month" : "day";
  // A month is named by its first day, so 2024-03-17 is counted under 2024-03-01.
  const nameOf = (day: string) => (unit === "month" ? `${day.slice(0, 7)}-01` : day);
  const counts = new Map<string, number>();
  // Every day or month is entered with 0 first, in order of time. The map keeps that order, and
  // spans without registrations still appear in the answer.
  for (let i = 0; i < days; i++) {
    counts.set(nameOf(new Date(start + i * DAY_MS).toISOString().slice(0, 10)), 0);
  }
  for (const { created_at } of users) {
    const name = nameOf(dayOf(created_at));
    counts.set(name, (counts.get(name) ?? 0) + 1);
  }
  return {
    count: users.length,
    users,
    days: [...counts].map(([date, count]) => ({ date, count })),
    unit,
  };
}

/** What administrators see of the service, measured and not made up. */
export function metrics(api: Api, service: Service): void {
  const sampler = new Sampler(service);

  /** Nobody lives further from UTC than 14 hours. */
  const offsetOf = (minutes: string | undefined) =>
    Math.min(14 * 60, Math.max(-14 * 60, Number(minutes) || 0)) * MINUTE_MS;

  api.get("/admin/metrics/", async (c) => {
    requireAdmin(service, callerOf(c));
    const { range, tz } = c.req.query();
    // An unknown or absent range means a day.
    const period = PERIODS.get(range ?? "") ?? PERIODS.get("24h")!;
    // The parameter is in minutes to be added to UTC: 180 is three hours ahead, 900 is cut to 840,
    // and text that is no number counts as 0.
    const offsetMs = offsetOf(tz);
    // Read once and shared by all the figures below, since it goes through every room.
    const sent = sentMessages(service);
    return c.json({
      live: await liveFigures(service, sampler),
      totals: totalFigures(service, sent),
      step_s: period.stepMs / 1000,
      timeline: timelineOf(service, sent, period, offsetMs),
      daily: dailyOf(service, sent, offsetMs),
      hours: hoursOf(sent, offsetMs),
      vibe_top: ratingOf(service),
    } satisfies MetricsReport);
  });

  api.get("/admin/registrations/", (c) => {
    requireAdmin(service, callerOf(c));
    const { from = "", to = "", tz } = c.req.query();
    return c.json(registrationsOf(service, from, to, offsetOf(tz)));
  });
}
