/**
 * What later work brings, under its final names. When a screen or a host is built, its line here goes and App.tsx
 * imports it from its own feature.
 */
import type { IconName } from "@/components/kit";
import { ComingScreen } from "./ComingScreen";

const coming = (title: string, icon: IconName) => () => <ComingScreen title={title} icon={icon} />;

// profile and settings
export const ProfileIdeas = coming("Долгий ящик", "rowAbout");
export const ProfileVibeLevels = coming("Вайб", "stkRecent");
export const ProfileVibeHistory = coming("Вайб", "stkRecent");
export const AdminMetrics = coming("Мониторинг", "rowLog");
