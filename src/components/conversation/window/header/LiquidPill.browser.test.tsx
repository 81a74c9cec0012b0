/*
 * Checks in a real layout that the pill measures itself again after its element is replaced.
 */
import "@/styles/index.css";
import { render } from "@testing-library/react";
import { expect, it } from "vitest";
import { LiquidPill } from "./LiquidPill";

it("keeps its room around the name when the chat becomes known and it turns into a button", async () => {
  const { container, rerender } = render(<LiquidPill padX={20}>Тимофей Константинопольский</LiquidPill>);
  rerender(
    <LiquidPill padX={20} onClick={() => {}}>
      Тимофей Константинопольский
    </LiquidPill>,
  );
  const widthOf = (selector: string) => container.querySelector(selector)!.getBoundingClientRect().width;
  // Padding of 20 on both sides makes 40. It polls because a ResizeObserver sets the width after
  // the render.
  await expect.poll(() => widthOf("button") - widthOf("button > span")).toBeGreaterThanOrEqual(40);
});
