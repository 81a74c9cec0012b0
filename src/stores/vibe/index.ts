/** The levels that people's scores reach. */
export { type VibeLevelInfo, vibeLevelFor } from "./levels";
export { loadVibeLevels, useVibeLevels } from "./shared";
