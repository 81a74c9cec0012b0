export { DEFAULT_AURA_COLOR } from "@/stores/profile";
export { AuraAvatar, type AuraOwner } from "./AuraAvatar";
export { AURA_PALETTE } from "./palette";
