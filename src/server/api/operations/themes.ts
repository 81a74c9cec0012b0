/*
 * Saves, deletes and uninstalls themes, one request each.
 */
import { DELETE, operations, PATCH, POST } from "../operation";
import type { Theme } from "../records";

type ThemeDraft = Pick<Theme, "name" | "base" | "colors" | "shape"> & {
  id?: string;
  is_public?: boolean;
};

export const themes = operations({
  // The id chooses between changing and creating, and goes into the path only: destructuring keeps
  // it out of the body.
  saveTheme: ({ id, ...theme }: ThemeDraft) =>
    (id ? PATCH`/themes/${id}/` : POST`/themes/`)
      .json(theme)
      .gives<Theme>()
      .errorOr("Не удалось сохранить тему"),
  deleteTheme: (id: string) => DELETE`/themes/${id}/`.or("Не удалось удалить тему"),
  uninstallTheme: (id: string) => DELETE`/themes/${id}/install/`.or("Не удалось убрать тему"),
});
