export { clearAppCache } from "./cache-reset";
export {
  beforeLeaving,
  finishWipe,
  forceLogout,
  isLeaving,
  signOut,
  takeFarewell,
} from "./leaving";
export { watchSession } from "./watching";
