/*
 * Stores three colour themes for people of the sample and hands back the evening one. A look
 * brings name, base and colours; drawThemes adds the common shape, an owner and those who have
 * installed it. Logins are turned into account ids on the way, so the accounts have to exist
 * first. Each run draws new random ids and therefore doesn't replace the themes of an earlier run.
 */
import { randomUUID } from "node:crypto";
import type { Theme, ThemeShape } from "@/server/api/records";
import type { Service } from "../context";
import type { StoredTheme } from "../resources/themes";
import type { Login } from "./people";

/**
 * Only what differs from theme to theme; the other fields are filled in by draw.
 */
type Look = Pick<Theme, "name" | "base" | "colors">;

/**
 * All three themes are handed this one object. One that needs corners of its own should get a
 * copy, as a change here reaches the others too.
 */
const SHAPE: ThemeShape = {
  style: "soft",
  radius: 20,
  radiusField: 20,
  borderWidth: 1,
  shadowOffset: 0,
  iconStroke: 1.75,
  rowCards: false,
  floatingNav: true,
};

/** Plum, amber and a last bit of sun. */
const EVENING: Look = {
  name: "Вечерний парк",
  base: "dark",
  colors: {
    background: "#241C2C",
    foreground: "#FFF6EC",
    surface1: "#31263C",
    surface2: "#372B43",
    surface3: "#3F324D",
    surface4: "#4A3B5A",
    mutedForeground: "#CDBFD3",
    subtleForeground: "#AD9DB6",
    primary: "#FFB36B",
    primaryForeground: "#3A2230",
    primaryDeep: "#E08D45",
    accent: "#FFB36B",
    accentForeground: "#3A2230",
    destructive: "#FF7A6B",
    destructiveForeground: "#24130F",
    success: "#8FD58A",
    successForeground: "#16280F",
    online: "#FFD27A",
    amber: "#FFC04D",
    border: "#5B4869",
    divider: "#463753",
    ring: "#FFB36B",
    ink: "#FFF6EC",
    accentSoft: "#4A3440",
    bubbleOwn: "#8A4B5E",
    bubbleOwnFg: "#FFFFFF",
    bubbleIn: "#6E5C80",
    bubbleInFg: "#FFFFFF",
    chatCanvas: "#1E1725",
    triRim: "#FFB36B",
    pet: "#E08D45",
  },
};

/** Chalk and bicycle blue. */
const WORKSHOP: Look = {
  name: "Веломастерская",
  base: "light",
  colors: {
    background: "#F3F6FB",
    foreground: "#0C162A",
    surface1: "#FBFCFE",
    surface2: "#FBFCFE",
    surface3: "#E4EBF8",
    surface4: "#D6E0F5",
    mutedForeground: "#6D7482",
    subtleForeground: "#848A97",
    primary: "#3B6FD4",
    primaryForeground: "#FFFFFF",
    primaryDeep: "#2F59AA",
    accent: "#3B6FD4",
    accentForeground: "#FFFFFF",
    destructive: "#D64545",
    destructiveForeground: "#FFFFFF",
    success: "#3E8E41",
    successForeground: "#FFFFFF",
    online: "#4FAE2A",
    amber: "#E9A100",
    border: "#DCE0E6",
    divider: "#E3E6EC",
    ring: "#3B6FD4",
    ink: "#0C162A",
    accentSoft: "#CBD8F2",
    bubbleOwn: "#2F5FBF",
    bubbleOwnFg: "#FFFFFF",
    bubbleIn: "#91ABDD",
    bubbleInFg: "#1C1C1C",
    chatCanvas: "#DFE5EF",
    triRim: "#3B6FD4",
    pet: "#3B6FD4",
  },
};

/** One lamp in a dark garage. */
const GARAGE: Look = {
  name: "Гараж ночью",
  base: "dark",
  colors: {
    background: "#1B1F27",
    foreground: "#F1F2F2",
    surface1: "#292C34",
    surface2: "#30333A",
    surface3: "#352F2A",
    surface4: "#46392B",
    mutedForeground: "#97999D",
    subtleForeground: "#828488",
    primary: "#F2A33C",
    primaryForeground: "#1C1C1C",
    primaryDeep: "#C28230",
    accent: "#F2A33C",
    accentForeground: "#3D290F",
    destructive: "#FF6B5E",
    destructiveForeground: "#1C1C1C",
    success: "#6FCF7B",
    successForeground: "#1C1C1C",
    online: "#7BD35A",
    amber: "#FFB10A",
    border: "#3D4147",
    divider: "#33363D",
    ring: "#F2A33C",
    ink: "#F1F2F2",
    accentSoft: "#42372B",
    bubbleOwn: "#7A4E1D",
    bubbleOwnFg: "#FFFFFF",
    bubbleIn: "#4F3922",
    bubbleInFg: "#FFFFFF",
    chatCanvas: "#161920",
    triRim: "#F2A33C",
    pet: "#F2A33C",
  },
};

/** Lena's theme, which is passed on by link, a public one of Boris's that Anna wears at times, and one he keeps to himself. */
export function drawThemes(service: Service, ids: Record<Login, string>): { evening: StoredTheme } {
  // The fans are entered twice, in installed_by and in counted, as two separate lists with the
  // same ids. The owner isn't among them in any of the calls below. Unlike the messages of the
  // talks, themes are dated now and not back in time.
  const draw = (owner: Login, look: Look, fans: Login[], isPublic = true) =>
    service.store.collection<StoredTheme>("themes").put({
      id: randomUUID(),
      ...look,
      shape: SHAPE,
      owner: ids[owner],
      is_public: isPublic,
      created_at: service.now(),
      installed_by: fans.map((login) => ids[login]),
      counted: fans.map((login) => ids[login]),
    });
  draw("boris", WORKSHOP, ["anna", "timur", "lena"]);
  // Without fans, in keeping with the false: a theme that isn't public has been installed by
  // nobody else.
  draw("boris", GARAGE, [], false);
  // The stored record is returned, not the look, because only the record has the id.
  return { evening: draw("lena", EVENING, ["katya", "sonya"]) };
}
