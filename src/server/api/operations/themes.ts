import { DELETE, GET, operations, PATCH, POST } from "../operation";
import type { SharedTheme, Theme } from "../records";

type ThemeDraft = Pick<Theme, "name" | "base" | "colors" | "shape"> & {
  id?: string;
  is_public?: boolean;
};

export const themes = operations({
  listThemes: () => GET`/themes/`.lists<Theme>("themes").or("Не удалось загрузить темы"),
  getTheme: (id: string) => GET`/themes/${id}/`.gives<SharedTheme>().or("Тема не найдена"),
  saveTheme: ({ id, ...theme }: ThemeDraft) =>
    (id ? PATCH`/themes/${id}/` : POST`/themes/`)
      .json(theme)
      .gives<Theme>()
      .errorOr("Не удалось сохранить тему"),
  deleteTheme: (id: string) => DELETE`/themes/${id}/`.or("Не удалось удалить тему"),
  installTheme: (id: string) => POST`/themes/${id}/install/`.gives<Theme>().or("Не удалось установить тему"),
  uninstallTheme: (id: string) => DELETE`/themes/${id}/install/`.or("Не удалось убрать тему"),
});
