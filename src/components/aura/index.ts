export { AuraAvatar, type AuraAvatarProps, type AuraOwner } from "./AuraAvatar";
export { AURA_PALETTE, DEFAULT_AURA_COLOR } from "./colors";
