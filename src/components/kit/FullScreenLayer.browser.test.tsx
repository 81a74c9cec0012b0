/*
 * Checks in a real browser, with the real styles, how a full-screen layer behaves above an open
 * dialog: it takes focus and presses, closes alone, and hands the focus back.
 */
import "@/styles/index.css";
import { cleanup, render, screen, waitFor } from "@testing-library/react";
import { useState } from "react";
import { afterEach, expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { backPreCheck } from "@/platform/viewport";
import { Button, Dialog, DialogContent, DialogTitle, FullScreenLayer } from ".";

afterEach(cleanup);

function Screen() {
  const [isSheetOpen, setSheetOpen] = useState(true);
  const [isLayerOpen, setLayerOpen] = useState(false);
  // Kept outside the layer, so the count survives its closing.
  const [count, setCount] = useState(0);
  return (
    <>
      <Dialog open={isSheetOpen} onOpenChange={setSheetOpen}>
        <DialogContent>
          <DialogTitle>Карточка</DialogTitle>
          <Button onClick={() => setLayerOpen(true)}>Посмотреть</Button>
        </DialogContent>
      </Dialog>
      {isLayerOpen && (
        <FullScreenLayer label="Фото" onCancel={() => setLayerOpen(false)}>
          <Button onClick={() => setCount(count + 1)}>Нажатий: {count}</Button>
        </FullScreenLayer>
      )}
    </>
  );
}

it("takes presses over an open sheet, and leaves it open when it goes", async () => {
  render(<Screen />);
  const opener = screen.getByRole("button", { name: "Посмотреть" });
  // Both ways out must close the layer alone; backPreCheck also has to report that it handled the
  // action.
  const ways = [() => userEvent.keyboard("{Escape}"), () => expect(backPreCheck()).toBe(true)];
  for (const [at, leave] of ways.entries()) {
    await userEvent.click(opener);
    const layer = await screen.findByRole("dialog", { name: "Фото" });
    expect(document.activeElement).toBe(layer);
    // The round's index equals the presses so far: 0 in the first round, 1 in the second.
    await userEvent.click(screen.getByRole("button", { name: `Нажатий: ${at}` }));
    await leave();
    await waitFor(() => expect(screen.queryByRole("dialog", { name: "Фото" })).toBeNull());
    // The focus is back on the sheet's button, which the next round presses again.
    await waitFor(() => expect(document.activeElement).toBe(opener));
  }
  // With the layer gone, the same back action now reaches the sheet.
  backPreCheck();
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
});
