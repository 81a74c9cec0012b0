import { copyText } from "@/platform/files";
import { translate } from "@/platform/i18n";
import { themeShareLink } from "@/platform/links";
import { toast } from "@/platform/toast";
import type { Theme } from "@/server/api/records";

/** Names of built-in themes are source texts, others are shown as their author wrote them. */
export const nameOfTheme = ({ name, builtin }: Theme): string => (builtin ? translate(name) : name);

/** Who made the theme, and how many wear it. */
export function originOf({ mine, author, installs = 0 }: Theme): string {
  const maker = mine
    ? translate("Моя тема")
    : author
      ? translate("Автор: {name}", { name: author })
      : translate("Без автора");
  return installs > 0 ? `${maker} · ${translate("установок: {n}", { n: installs })}` : maker;
}

/** What a built-in theme looks like, in a few words. */
export function lookOf({ shape, base }: Theme): string {
  const isLight = base === "light";
  switch (shape.style) {
    case "outlined":
      return translate("Обводки тушью, жёсткие тени");
    case "glass":
      return translate("Полупрозрачные поверхности, размытие и свечение");
    case "soft":
      return isLight
        ? translate("Мягкие карточки, таблетки, зелёный с салатовым")
        : translate("Мягкие карточки, таблетки, тёмно-зелёный");
    case "flat":
      return isLight ? translate("Белые карточки, тёмный текст") : translate("Почти чёрный фон");
  }
}

export async function copyThemeLink(id: string): Promise<void> {
  try {
    await copyText(themeShareLink(id));
    toast.success(translate("Ссылка скопирована"));
  } catch {
    toast.error(translate("Не удалось скопировать"));
  }
}
