import { useEffect, useMemo, useState } from "react";
import { useLocation } from "react-router";
import { api } from "@/server/api";
import type { SharedTheme, Theme } from "@/server/api/records";
import { ApiError } from "@/server/http";
import {
  getActiveTheme,
  getThemeTryOn,
  normalizeTheme,
  setThemeTryOn,
  useCustomThemes,
  useThemeTryOn,
} from "@/stores/theme";
import { type Draft, draftOf, newTheme } from "./editing";

/** Null until there is one; "none" when the server has no such theme for this user. */
type Reply = { theme: Theme; isPublic: boolean } | "none" | "unreachable" | null;

const isShared = ({ is_public }: SharedTheme): boolean => is_public ?? true;

/** The server's own copy: the list on this device may be old, lack the theme, and doesn't say who may see it. */
function useServerCopy(id: string, isNew: boolean): Reply {
  const [reply, setReply] = useState<Reply>(null);
  useEffect(() => {
    if (isNew) return;
    let isWanted = true;
    api.getTheme(id).then(
      (found) => isWanted && setReply({ theme: normalizeTheme(found), isPublic: isShared(found) }),
      (error) =>
        isWanted && setReply(error instanceof ApiError && error.status === 404 ? "none" : "unreachable"),
    );
    return () => {
      isWanted = false;
    };
  }, [id, isNew]);
  return reply;
}

/** The visibility chosen before a try-on, which itself keeps only the theme's looks. */
let triedVisibility: boolean | null = null;

/**
 * The theme being edited. It follows what the list and the server say until its first change, and is the user's from
 * then on. `draft` is null while nothing is known, "missing" when there is nothing to edit.
 */
export function useDraft(id: string) {
  const isNew = id === "new";
  const { pathname } = useLocation();
  const isTrying = useThemeTryOn()?.from === pathname;
  const listed = useCustomThemes().find((theme) => theme.id === id);
  const reply = useServerCopy(id, isNew);
  /** After a try-on the editor goes on with the tried theme; a new theme begins as the client looks. */
  const [begun] = useState(() => {
    const tryOn = getThemeTryOn();
    if (tryOn?.from === pathname) return tryOn.theme;
    return isNew ? newTheme(getActiveTheme()) : null;
  });
  const [changed, setChanged] = useState<Draft | null>(null);
  const [chosenVisibility, setChosenVisibility] = useState(isTrying ? triedVisibility : null);

  const found = typeof reply === "object" ? reply : null;
  const source = begun ?? found?.theme ?? listed;
  const untouched = useMemo(() => source && draftOf(source), [source]);
  const isMissing = reply === "none" || (reply === "unreachable" && !source);
  const isPublic = chosenVisibility ?? (isNew ? true : (found?.isPublic ?? null));

  return {
    isNew,
    draft: isMissing ? ("missing" as const) : (changed ?? untouched ?? null),
    isTrying,
    /** Null while nobody knows. */
    isPublic,
    setPublic(isOpen: boolean) {
      setChosenVisibility(isOpen);
      if (isTrying) triedVisibility = isOpen;
    },
    /** For saving, which would else open a private theme to everybody. */
    findVisibility: async () => isPublic ?? isShared(await api.getTheme(id)),
    change(next: Draft) {
      setChanged(next);
      if (isTrying) setThemeTryOn(next.theme, pathname);
    },
    tryOn(theme: Theme | null) {
      triedVisibility = chosenVisibility;
      setThemeTryOn(theme, pathname);
    },
  };
}
