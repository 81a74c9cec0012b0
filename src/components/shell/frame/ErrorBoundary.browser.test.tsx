/*
 * Tests the screen that ErrorBoundary shows after a failed render, and the bug report dialog, with
 * real key presses. Broken throws at each render to bring up the first; Page holds an open dialog
 * with a field, over which the report opens and closes.
 */
import { cleanup, render, screen } from "@testing-library/react";
import { useState } from "react";
import { afterEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { Dialog, DialogContent, DialogTitle, Input } from "@/components/kit";
import { formatAppLog } from "@/platform/log";
import { openBugReportDialog } from "@/server/crash";
import { ErrorBoundary } from "./ErrorBoundary";

const report = () => document.querySelector<HTMLDialogElement>("dialog.bug-report");
afterEach(cleanup);

function Broken(): never {
  throw new Error("no such chat");
}
function Page() {
  const [isOpen, setOpen] = useState(true);
  return (
    <Dialog open={isOpen} onOpenChange={setOpen}>
      <DialogContent>
        <DialogTitle>Группа</DialogTitle>
        <Input aria-label="Название" />
      </DialogContent>
    </Dialog>
  );
}

it("shows a way on when the interface can't be drawn, and logs where it broke", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const { container } = render(
    <ErrorBoundary>
      <Broken />
    </ErrorBoundary>,
  );
  expect(container.childElementCount).toBe(0); // or the shell would keep a client that draws nothing else
  // The place is the first non-empty line of React's component stack, so the expected text depends
  // on the name of Broken.
  expect(formatAppLog()).toMatch(/ERROR render: no such chat @at Broken/);
  expect(screen.getByRole("button", { name: "Перезагрузить" })).toBeTruthy();
  await userEvent.click(screen.getByRole("button", { name: "Отправить лог" }));
  expect(report()).not.toBeNull();
  await userEvent.keyboard("{Escape}");
});

it("takes a report over an open dialog, which stays as it was", async () => {
  render(<Page />);
  await userEvent.type(screen.getByLabelText("Название"), "Дач");
  openBugReportDialog();
  const field = report()!.querySelector("textarea")!;
  await userEvent.click(field);
  await userEvent.keyboard("Окно застряло");
  expect(field.value).toBe("Окно застряло");
  await userEvent.keyboard("{Escape}");
  expect(report()).toBeNull();
  // Typed without a click: "Дач" from before plus this letter gives "Дача" only if the field kept
  // its text and got the focus back.
  await userEvent.keyboard("а");
  expect(screen.getByLabelText<HTMLInputElement>("Название").value).toBe("Дача");
});
