import { DELETE_ANIMATION_MS } from "./playing";
import type { Stage } from "./Stage";

const WAVES = 10;
const HOLES_A_WAVE = 16;
const CRUMBS_A_WAVE = 5;
/** Up to this area of the bubble (px²) holes have their plain size; in larger ones they grow. */
const PLAIN_AREA = 6000;

/** Wind takes the bubble away grain by grain, from one side to the other. */
export function dissolve(stage: Stage): void {
  const { w, h, box, bubble, colour } = stage;
  const direction = Math.random() < 0.5 ? 1 : -1;
  const acrossAt = (share: number) => (direction > 0 ? share : 1 - share) * w;
  const grain = Math.max(1, Math.sqrt((w * h) / PLAIN_AREA));

  for (let wave = 0; wave < WAVES; wave++) {
    stage.after((wave * DELETE_ANIMATION_MS) / (WAVES + 1), () => {
      const front = 0.25 + (0.85 * (wave + 1)) / WAVES;
      stage.cut(
        Array.from({ length: HOLES_A_WAVE }, () => {
          const share = Math.random() * front;
          const r = (1.5 + (front - share) * 9 * Math.random() + 1.5 * Math.random()) * grain;
          return { x: acrossAt(share), y: Math.random() * h, r };
        }),
      );
      for (let i = 0; i < CRUMBS_A_WAVE; i++) {
        const x = box.x + acrossAt(Math.max(0, front - Math.random() * 0.25));
        const place = { x, y: box.y + Math.random() * h };
        stage.addCrumbs(place, colour, { count: 1, isRising: true, drift: 44 * direction });
      }
    });
  }
  stage.animate(
    bubble,
    [
      { opacity: 1, filter: "blur(0)", transform: "none" },
      { opacity: 1, offset: 0.35 },
      { opacity: 0, filter: "blur(1.5px)", transform: `translate(${6 * direction}px, -5px)` },
    ],
    DELETE_ANIMATION_MS,
    { easing: "ease-in" },
  );
}
