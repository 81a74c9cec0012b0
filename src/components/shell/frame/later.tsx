/**
 * What later work brings, under its final names. When a screen or a host is built, its line here goes and App.tsx
 * imports it from its own feature.
 */
import type { IconName } from "@/components/kit";
import { ComingScreen } from "./ComingScreen";

const coming = (title: string, icon: IconName) => () => <ComingScreen title={title} icon={icon} />;

// music
export const AirLink = coming("Эфир", "navMusic");

// profile and settings
export const ProfileNotifications = coming("Уведомления", "rowBell");
export const ProfileSecretTransfer = coming("Перенос секретных чатов", "rowLock");
export const PetCatalog = coming("Питомцы", "navProfile");
export const ProfileMicrophone = coming("Микрофон", "mic");

// pages that share links open
export const PublicProfile = coming("Профиль", "navProfile");
