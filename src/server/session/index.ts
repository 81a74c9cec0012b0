export { clearAppCache } from "./cache-reset";
export {
  beforeLeaving,
  beforeSessionEnds,
  deleteAccount,
  finishWipe,
  forceLogout,
  isLeaving,
  leaving,
  signOut,
  takeFarewell,
} from "./leaving";
export { watchSession } from "./watching";
