/*
 * Keeps the color themes that people make and lets them be listed, opened, changed, deleted and
 * installed. Creating and changing both send the whole body through the same check, so a change
 * replaces all editable fields at once. Access to a single theme goes through one lookup that
 * answers 404 for hidden and missing themes alike, and changing or deleting it needs ownership on
 * top. Installations are stored on the theme as lists of user ids, which is why a person's list is
 * found by filtering all themes.
 */
import { randomUUID } from "node:crypto";
import type { Theme, ThemeColors, ThemeShape } from "@/server/api/records";
import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";
import { accountsOf } from "../profiles";

export interface StoredTheme extends Pick<Theme, "id" | "name" | "base" | "colors" | "shape"> {
  owner: string;
  is_public: boolean;
  created_at: string;
  /**
   * Those who have it now. Uninstalling takes an id out of here but leaves it in `counted`.
   */
  installed_by: string[];
  /** Everybody who ever installed it counts, once. */
  counted: string[];
}

/**
 * An object is used instead of a plain list so that `satisfies` makes the compiler reject both a
 * forgotten color and an unknown one. Only the keys are used.
 */
const COLOR_KEYS = Object.keys({
  background: 0,
  foreground: 0,
  surface1: 0,
  surface2: 0,
  surface3: 0,
  surface4: 0,
  mutedForeground: 0,
  subtleForeground: 0,
  primary: 0,
  primaryForeground: 0,
  primaryDeep: 0,
  accent: 0,
  accentForeground: 0,
  destructive: 0,
  destructiveForeground: 0,
  success: 0,
  successForeground: 0,
  online: 0,
  amber: 0,
  border: 0,
  divider: 0,
  ring: 0,
  ink: 0,
  accentSoft: 0,
  bubbleOwn: 0,
  bubbleOwnFg: 0,
  bubbleIn: 0,
  bubbleInFg: 0,
  chatCanvas: 0,
  triRim: 0,
  pet: 0,
} satisfies Record<keyof ThemeColors, 0>) as Array<keyof ThemeColors>;

/**
 * Both ends are allowed, so `within(1, 4)` takes 1, 2.5 and 4 but neither 4.1 nor the string "2".
 * NaN fails as well, since its comparisons are false.
 */
const within = (least: number, most: number) => (value: unknown) =>
  typeof value === "number" && value >= least && value <= most;
const isFlag = (value: unknown) => typeof value === "boolean";

/**
 * This table also decides which shape fields get stored, because the check below walks through it.
 * A field added to `ThemeShape` won't compile until it has a rule here.
 */
const SHAPE: Record<keyof ThemeShape, (value: unknown) => boolean> = {
  style: (value) => ["soft", "flat", "outlined", "glass"].includes(value as string),
  radius: within(0, 24),
  radiusField: within(0, 20),
  borderWidth: within(1, 4),
  shadowOffset: within(0, 8),
  iconStroke: within(1, 2.5),
  rowCards: isFlag,
  floatingNav: isFlag,
};

type ThemeFields = Pick<StoredTheme, "name" | "base" | "colors" | "shape" | "is_public">;

/** A theme reaches other people's screens: every value is checked, and nothing else is kept. */
function checkedTheme(body: Record<string, unknown>): ThemeFields {
  const name = textOf(body, "name").trim();
  // The length is taken after trimming, so spaces at the ends don't count towards the 40.
  if (name === "" || name.length > 40) refuse(400, "Название темы — от 1 до 40 символов");
  const { base } = body;
  if (base !== "light" && base !== "dark") refuse(400, "Тема бывает светлой или тёмной");
  // Spreading `undefined` or `null` gives an empty object, so a body without colors is turned down
  // by the pattern test with a 400 instead of crashing. Only known keys are copied from it.
  const given = { ...(body.colors as object) } as Record<string, unknown>;
  const colors = Object.fromEntries(COLOR_KEYS.map((key) => [key, given[key]])) as unknown as ThemeColors;
  // A missing color turns into the text "undefined" and fails here, so the full set is required.
  // "#1a2B3c" passes, while "#fff" and "#11223344" don't.
  if (!Object.values(colors).every((color) => /^#[0-9A-F]{6}$/i.test(String(color)))) {
    refuse(400, "colors: цвета задаются как #RRGGBB");
  }
  const form = { ...(body.shape as object) } as Record<string, unknown>;
  const shape: Record<string, unknown> = {};
  for (const [key, fits] of Object.entries(SHAPE)) {
    // A field left out arrives as `undefined`, which none of the rules accept, so a shape has to
    // be complete.
    if (!fits(form[key])) refuse(400, "shape: недопустимое значение");
    shape[key] = form[key];
  }
  // Anything but an exact `true` makes the theme private. That holds for changes too: a patch that
  // leaves the field out makes a public theme private.
  return { name, base, colors, shape: shape as unknown as ThemeShape, is_public: body.is_public === true };
}

const themesOf = (service: Service) => service.store.collection<StoredTheme>("themes");

/** The theme, for somebody who sees it. */
export function themeFor(service: Service, userId: string, id: string): StoredTheme {
  const theme = themesOf(service).get(id);
  // Having installed a theme is enough to keep seeing it, so it doesn't vanish for its users when
  // the owner makes it private.
  const maySee = theme && (theme.is_public || theme.owner === userId || theme.installed_by.includes(userId));
  if (!maySee) refuse(404, "Такой темы нет");
  return theme;
}

export function themes(api: Api, service: Service): void {
  const stored = themesOf(service);
  // The person's own themes disappear for everybody who installed them. In themes by others only
  // `installed_by` loses the id, so their number of installs doesn't drop.
  service.on("accountDeleted", (userId) => {
    stored.removeWhere(({ owner }) => owner === userId);
    for (const theme of stored.filter(({ installed_by }) => installed_by.includes(userId))) {
      stored.patch(theme.id, { installed_by: theme.installed_by.filter((id) => id !== userId) });
    }
  });

  // The owner's id and the lists of users aren't passed on: they become a username, flags for the
  // person asking and a number. The username is `null` if the account can't be found.
  const shown = (theme: StoredTheme, userId: string): Theme & { is_public: boolean } => ({
    id: theme.id,
    name: theme.name,
    base: theme.base,
    colors: theme.colors,
    shape: theme.shape,
    is_public: theme.is_public,
    builtin: false,
    mine: theme.owner === userId,
    installed: theme.installed_by.includes(userId),
    author: accountsOf(service).get(theme.owner)?.profile.username ?? null,
    installs: theme.counted.length,
  });
  const visible = (id: string, userId: string) => themeFor(service, userId, id);
  const own = (id: string, userId: string): StoredTheme => {
    // Visibility is checked first, so somebody else's hidden theme gives 404, and 403 is left for
    // themes that the user can see.
    const theme = visible(id, userId);
    if (theme.owner !== userId) refuse(403, "Менять тему может только её автор");
    return theme;
  };

  api.get("/themes/", (c) => {
    const { userId } = callerOf(c);
    // Newest first. The dates are compared as text, so they must be written in a form whose
    // alphabetical order is also their order in time.
    const mine = stored
      .filter(({ owner, installed_by }) => owner === userId || installed_by.includes(userId))
      .sort((a, b) => b.created_at.localeCompare(a.created_at));
    return c.json({ themes: mine.map((theme) => shown(theme, userId)) });
  });

  api.post("/themes/", async (c) => {
    const { userId } = callerOf(c);
    const fields = checkedTheme(await bodyOf(c));
    const theme = stored.put({
      id: randomUUID(),
      ...fields,
      owner: userId,
      created_at: service.now(),
      installed_by: [],
      counted: [],
    });
    return c.json(shown(theme, userId), 201);
  });

  // a link to a public theme opens for visitors who aren't signed in, too
  api.get("/themes/:id/", (c) => {
    // The caller is read from the context with a fallback, because there may be none here.
    const userId = c.get("caller")?.userId ?? "";
    return c.json(shown(visible(c.req.param("id"), userId), userId));
  });

  api.patch("/themes/:id/", async (c) => {
    const { userId } = callerOf(c);
    const fields = checkedTheme(await bodyOf(c));
    // The checked fields are laid over the stored theme, so its id, owner, creation date and both
    // lists of users survive. A faulty body is refused before the theme is looked up.
    return c.json(shown(stored.put({ ...own(c.req.param("id"), userId), ...fields }), userId));
  });

  api.delete("/themes/:id/", (c) => {
    stored.remove(own(c.req.param("id"), callerOf(c).userId).id);
    return c.json({});
  });

  api.post("/themes/:id/install/", (c) => {
    const { userId } = callerOf(c);
    const theme = visible(c.req.param("id"), userId);
    // An id is added only where it is missing, so repeating the request changes nothing. Somebody
    // who installs, uninstalls and installs again is back in `installed_by` but still counts as 1
    // install.
    const withUser = (ids: string[]) => (ids.includes(userId) ? ids : [...ids, userId]);
    const next = { installed_by: withUser(theme.installed_by), counted: withUser(theme.counted) };
    return c.json(shown(stored.put({ ...theme, ...next }), userId));
  });

  api.delete("/themes/:id/install/", (c) => {
    const { userId } = callerOf(c);
    const theme = visible(c.req.param("id"), userId);
    // For a private theme by somebody else this also ends the access, since being in this list was
    // what made it visible.
    stored.patch(theme.id, { installed_by: theme.installed_by.filter((id) => id !== userId) });
    return c.json({});
  });
}
