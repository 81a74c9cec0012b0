/*
 * Keeps a board of ideas, written or recorded, that people read in tabs, vote on and report.
 * Authors and voters are stored by id, but what goes to the client says only whether an idea is
 * one's own and how one voted. Votes also hand out vibe points. Every change through the routes
 * ends in a reply built from the stored idea, so it shows the new state. Recordings come in
 * through noteSpokenIdea, outside the routes.
 */
import { randomUUID } from "node:crypto";
import type { Idea, IdeaPage, IdeaReply } from "@/server/api/records";
import type { KeptMessage } from "../chatting/rooms";
import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";
import { keyOf } from "../files";
import { accountOf, requireAdmin } from "../profiles";
import type { Collection } from "../store";
import { changeVibe } from "./vibe-history";

/**
 * Both lengths are allowed themselves, and are measured after trimming.
 */
const SHORTEST = 3;
const LONGEST = 4000;
const USUAL_PAGE = 20;
const LARGEST_PAGE = 50;
/**
 * Points for the voter, whichever way the vote goes; the next number is for the author, and only
 * for a like.
 */
const FOR_VOTING = 5;
const FOR_A_LIKE = 10;

/**
 * The form in the store. It holds ids of people, so it goes to clients only by way of shown.
 */
export interface KeptIdea {
  id: string;
  author: string;
  text: string;
  voice?: Idea["voice"];
  /** The words of the recording. Nobody here can listen: only the sample's have them. */
  spoken?: string;
  /** When the writing down of a recording began, ms: with the first look at it if it isn't said. */
  heard_at?: number;
  created_at: string;
  /**
   * Missing or null while the idea is open.
   */
  done_at?: string | null;
  /**
   * By the id of the voter, which allows one vote each.
   */
  votes: Record<string, 1 | -1>;
  reported_by?: string[];
}

const ideasOf = (service: Service): Collection<KeptIdea> => service.store.collection<KeptIdea>("ideas");

export const keepIdea = (service: Service, idea: Omit<KeptIdea, "id">): KeptIdea =>
  ideasOf(service).put({ id: randomUUID(), ...idea });

/** What somebody says or shows to the bot of the idea box goes on the board. */
export function noteSpokenIdea(service: Service, message: KeptMessage): void {
  const { voice_url, voice_duration, video_url, video_duration, sender_id } = message;
  // A video goes before a voice recording, and the duration below must follow the same choice.
  const url = video_url ?? voice_url;
  if (!url || !sender_id) return;
  const duration = (video_url ? video_duration : voice_duration) ?? undefined;
  // No words are stored with it, so its transcript goes from pending to error once the waiting
  // time is over.
  keepIdea(service, {
    author: sender_id,
    text: "",
    voice: { url, video: Boolean(video_url), duration },
    heard_at: Date.now(),
    created_at: message.created_at,
    votes: {},
  });
}

const countOf = ({ votes }: KeptIdea, vote: 1 | -1): number =>
  Object.values(votes).filter((given) => given === vote).length;
/**
 * Five likes and two dislikes make 3.
 */
const scoreOf = (idea: KeptIdea): number => countOf(idea, 1) - countOf(idea, -1);

type Order = (a: KeptIdea, b: KeptIdea) => number;
const newestFirst: Order = (a, b) => (a.created_at < b.created_at ? 1 : -1);

interface Tab {
  holds: (idea: KeptIdea, userId: string) => boolean;
  order: Order;
}

/**
 * A missing or unknown sort isn't found here and falls back to TOP.
 */
const TABS = new Map<string | undefined, Tab>([
  ["new", { holds: ({ done_at }) => !done_at, order: newestFirst }],
  [
    "done",
    {
      holds: ({ done_at }) => Boolean(done_at),
      order: (a, b) => ((a.done_at ?? "") < (b.done_at ?? "") ? 1 : -1),
    },
  ],
  ["mine", { holds: ({ author }, userId) => author === userId, order: newestFirst }],
]);
const TOP: Tab = {
  holds: ({ done_at }) => !done_at,
  // Equal scores give 0, which lets the newer idea go first.
  order: (a, b) => scoreOf(b) - scoreOf(a) || newestFirst(a, b),
};

/** The board where people suggest what to make better, without their names. */
export function ideas(api: Api, service: Service): void {
  const kept = ideasOf(service);
  // A recording's file is matched through the ideas themselves, so it stops matching once its idea
  // is removed.
  service.allowMedia((_, key) => kept.find(({ voice }) => keyOf(voice?.url ?? "") === key) !== undefined);
  service.on("accountDeleted", (userId) => {
    kept.removeWhere(({ author }) => author === userId);
    // The person's own ideas are gone by now; this takes their votes off everybody else's.
    for (const { id, votes } of kept.filter(({ votes }) => Object.hasOwn(votes, userId))) {
      const { [userId]: _, ...others } = votes;
      kept.patch(id, { votes: others });
    }
  });

  /** A recording's words come a while after somebody began to write them down. */
  const transcriptOf = (idea: KeptIdea): Pick<Idea, "text" | "transcript"> => {
    const { id, voice, text, spoken } = idea;
    if (!voice) return { text };
    const heardAt = idea.heard_at ?? Date.now();
    // Stored at the first look. Without this each look would start the wait anew, and the words
    // would stay pending for good.
    if (idea.heard_at === undefined) kept.patch(id, { heard_at: heardAt });
    // With processingMs at 2000, an idea heard at 10000 is pending up to 11999.
    if (Date.now() < heardAt + service.settings.processingMs) return { text, transcript: "pending" };
    return spoken === undefined ? { text, transcript: "error" } : { text: spoken, transcript: "done" };
  };

  const shown = (idea: KeptIdea, userId: string): Idea => ({
    id: idea.id,
    ...transcriptOf(idea),
    voice: idea.voice,
    created_at: idea.created_at,
    status: idea.done_at ? "done" : "open",
    done_at: idea.done_at ?? null,
    mine: idea.author === userId,
    my_vote: idea.votes[userId] ?? 0,
    likes: countOf(idea, 1),
    dislikes: countOf(idea, -1),
  });

  api.get("/ideas/", (c) => {
    const { id: userId, profile } = accountOf(service, callerOf(c));
    const { sort, page, size } = c.req.query();
    const { holds, order } = TABS.get(sort) ?? TOP;
    const found = kept.filter((idea) => holds(idea, userId)).sort(order);
    // "500" gives 50, "-5" gives 1, and "0", "abc" or nothing gives 20.
    const length = Math.min(LARGEST_PAGE, Math.max(1, Math.trunc(Number(size)) || USUAL_PAGE));
    const at = Math.max(1, Math.trunc(Number(page)) || 1);
    // 45 ideas by 20 make 3 pages, and the third holds the last 5. A page past the end is empty,
    // and an empty board still has one page.
    return c.json({
      items: found.slice((at - 1) * length, at * length).map((idea) => shown(idea, userId)),
      page: at,
      pages: Math.max(1, Math.ceil(found.length / length)),
      count: found.length,
      is_admin: profile.is_admin === true,
      my_vibe: profile.vibe ?? 0,
    } satisfies IdeaPage);
  });

  const answer = (id: string, userId: string): Partial<IdeaReply> => {
    // Read again after the change. A hidden idea is no longer there, and then only the vibe is
    // returned.
    const idea = kept.get(id);
    const { vibe = 0 } = accountOf(service, { userId, deviceId: "", sessionId: "" }).profile;
    return { ...(idea && { idea: shown(idea, userId) }), my_vibe: vibe };
  };

  api.post("/ideas/", async (c) => {
    const { userId } = callerOf(c);
    const text = textOf(await bodyOf(c), "text").trim();
    if (text.length < SHORTEST || text.length > LONGEST) refuse(400, "Идея — от 3 до 4000 символов");
    const { id } = keepIdea(service, { author: userId, text, created_at: service.now(), votes: {} });
    return c.json(answer(id, userId), 201);
  });

  const vote = (idea: KeptIdea, userId: string, value: unknown) => {
    // Compared strictly, so the string "1" is refused.
    if (value !== 1 && value !== -1) return refuse(400, "Недопустимое значение");
    if (idea.author === userId) refuse(400, "За свою идею не голосуют");
    // A vote is final: it can be neither changed nor taken back here.
    if (Object.hasOwn(idea.votes, userId)) refuse(409, "Вы уже голосовали за эту идею");
    kept.patch(idea.id, { votes: { ...idea.votes, [userId]: value } });
    const { text } = transcriptOf(idea);
    // The reason is noted with the idea's text but without a person, so the author doesn't learn
    // who voted.
    changeVibe(service, userId, { kind: "idea_vote", by: null, points: FOR_VOTING, idea: text });
    if (value === 1) {
      changeVibe(service, idea.author, { kind: "idea_like", by: null, points: FOR_A_LIKE, idea: text });
    }
  };

  api.post("/ideas/:id/:action/", async (c) => {
    const { id: userId } = accountOf(service, callerOf(c));
    const { id, action } = c.req.param();
    const idea = kept.get(id) ?? refuse(404, "Такой идеи больше нет");
    // Only these two need an admin; voting and reporting are open to any account.
    if (["done", "hide"].includes(action)) requireAdmin(service, callerOf(c));
    // "done" is a switch: a second call opens the idea again. "hide" removes it from the store.
    if (action === "vote") vote(idea, userId, (await bodyOf(c)).value);
    else if (action === "done") kept.patch(id, { done_at: idea.done_at ? null : service.now() });
    else if (action === "hide") kept.remove(id);
    else if (action === "report") {
      // The set keeps one entry for a person who reports twice.
      kept.patch(id, { reported_by: [...new Set([...(idea.reported_by ?? []), userId])] });
    } else refuse(404, "Здесь ничего нет");
    return c.json(answer(id, userId));
  });
}
