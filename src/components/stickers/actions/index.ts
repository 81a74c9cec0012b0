/** Social actions: what somebody did to somebody, said in one sentence. */
export { type ActionView, actionPhrase } from "./phrases";
export { fillPhrase } from "./sentence";
