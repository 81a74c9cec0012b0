/** What both players of vector animations can do; the full builds would bring `eval` along. */
export type LottiePlayer = typeof import("lottie-web/build/player/lottie_light")["default"];
export type LottieRenderer = "svg" | "canvas";

const sources: Record<LottieRenderer, () => Promise<{ default: LottiePlayer }>> = {
  svg: () => import("lottie-web/build/player/lottie_light"),
  canvas: () => import("lottie-web/build/player/lottie_light_canvas"),
};
const players = new Map<LottieRenderer, Promise<LottiePlayer>>();

/** The player of vector animations; loaded when first wanted, asked for again after a failure. */
export function loadLottiePlayer(renderer: LottieRenderer): Promise<LottiePlayer> {
  let player = players.get(renderer);
  if (!player) {
    player = sources[renderer]().then(
      (module) => module.default,
      (error: unknown) => {
        players.delete(renderer);
        throw error;
      },
    );
    players.set(renderer, player);
  }
  return player;
}
