/*
 * Exercises the kit's live behaviour in a real browser: where headers, toasts and dialogs stand,
 * where the focus goes, how questions are answered, and what placeholders and videos turn into.
 * Tests render small trees, act on them, and use waitFor where the outcome comes later than the
 * act. They share one document: the hooks reset the theme, the mounted trees and the toasts, while
 * a changed root font size or a window listener is undone by the test that made it.
 */
import "@/styles/index.css";
import { cleanup, render, waitFor } from "@testing-library/react";
import { type ReactNode, useState } from "react";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { afterPaint } from "@/platform/after-paint";
import { toast, toasts } from "@/platform/toast";
import { BUILTIN_THEMES, selectTheme } from "@/stores/theme";
import {
  askConfirm,
  Button,
  Dialog,
  DialogContent,
  DialogTitle,
  HeaderButton,
  IconButton,
  Input,
  LoopVideo,
  MaskIcon,
  PageHeader,
  recolorSkeleton,
  SettingsRow,
  SkeletonLoader,
  ToastHost,
} from ".";

const PICTURE = "data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7";
const showTheme = (id: string) => selectTheme(BUILTIN_THEMES.find((theme) => theme.id === id)!, false);

// Set afresh each time, since one test switches to light and the choice would outlast it.
beforeEach(() => showTheme("mint"));
afterEach(() => {
  cleanup();
  // Toasts live in a store outside the React tree, so unmounting does not remove them; left there,
  // they could turn up in the next test that renders a ToastHost.
  toasts.set([]);
});

it("draws the back icon mirrored, at the size asked for", () => {
  const { container } = render(<MaskIcon name="back" size={[7, 13]} />);
  const icon = container.firstElementChild!;
  const { width, height } = icon.getBoundingClientRect();
  expect([width, height]).toEqual([7, 13]);
  // The first number is the horizontal scale: -1 flips the icon left to right. The box measured
  // above is still 7 by 13, as a bounding box has no negative width.
  expect(getComputedStyle(icon).transform).toBe("matrix(-1, 0, 0, 1, 0, 0)");
});

/**
 * A page of fixed width for a header to sit in. hasHeader lets a test remove the header while the
 * page stays mounted, so that what the header left on the page can be read afterwards.
 */
const Page = ({ hasHeader = true, onBack }: { hasHeader?: boolean; onBack?: () => void }) => (
  <div data-testid="page" style={{ position: "relative", width: 360 }}>
    {hasHeader && <PageHeader title="Тема" onBack={onBack} />}
  </div>
);

describe("the page header", () => {
  it("tells its page how high it is, and takes that back when it goes", async () => {
    const { getByTestId, rerender, container } = render(<Page />);
    const published = () => getByTestId("page").style.getPropertyValue("--glass-h");
    const header = container.querySelector("header")!;
    expect(published()).toBe(`${header.offsetHeight}px`);
    // Grows the header without a React render, so the new height can only be published by
    // something that watches the element. That happens a little later, hence the waitFor.
    header.style.paddingBottom = "40px";
    await waitFor(() => expect(published()).toBe(`${header.offsetHeight}px`));
    rerender(<Page hasHeader={false} />);
    expect(published()).toBe("");
  });

  it("takes its own room in the plain look", () => {
    showTheme("light");
    const { getByTestId } = render(<Page />);
    expect(getByTestId("page").style.getPropertyValue("--glass-h")).toBe("");
    // The header is the page's only child. If it were lifted out of the flow, as an overlay is,
    // the page would be 0 high.
    expect(getByTestId("page").offsetHeight).toBeGreaterThanOrEqual(56);
  });

  it("keeps the title in the middle and goes back the way it is told", async () => {
    const onBack = vi.fn();
    const { getByRole, getByTestId } = render(<Page onBack={onBack} />);
    const title = getByRole("heading").getBoundingClientRect();
    const whole = getByTestId("page").getBoundingClientRect();
    // left + right is twice the middle, so a difference below 2 puts the two middles less than one
    // pixel apart. A page from 0 to 360 and a title from 130 to 231 give 361 - 360 = 1, half a
    // pixel.
    expect(Math.abs(title.left + title.right - whole.left - whole.right)).toBeLessThan(2);
    const back = getByRole("button", { name: "Назад" });
    await userEvent.click(back);
    expect(onBack).toHaveBeenCalledOnce();
    // the button takes taps below its drawn pill, too
    const pill = back.getBoundingClientRect();
    // The point is 5 pixels under the button's box. elementFromPoint names the element that would
    // take a tap there, so the button's reach must go beyond the box that is measured.
    expect(document.elementFromPoint(pill.left + 10, pill.bottom + 5)).toBe(back);
  });

  it("keeps the title's place from page to page, whatever stands beside it", () => {
    // Measures before unmounting, as a detached element has an empty box, and unmounts before
    // returning, as getByRole searches the whole body and would fail on two headings.
    const placeWith = (right?: ReactNode) => {
      const { getByRole, unmount } = render(<PageHeader title="Тема" right={right} />);
      const { left, right: end, top } = getByRole("heading").getBoundingClientRect();
      unmount();
      return { top, middle: Math.round((left + end) / 2) };
    };
    const share = <IconButton label="Поделиться">+</IconButton>;
    const usual = placeWith();
    // Only the title's top is compared here; the two cases that follow compare its middle as well.
    expect(placeWith(share).top).toBe(usual.top);
    // what stands there may still be loading
    expect(placeWith(false)).toEqual(usual);
    expect(placeWith(<HeaderButton>Отправить</HeaderButton>)).toEqual(usual);
  });
});

/**
 * A button that opens a dialog, and one field in it to take the focus. The ToastHost stands
 * outside the dialog, so toasts do not depend on it being open.
 */
function Screen() {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <ToastHost />
      <Button onClick={() => setOpen(true)}>Открыть</Button>
      <Dialog open={isOpen} onOpenChange={setOpen}>
        <DialogContent>
          <DialogTitle>Группа</DialogTitle>
          <Input aria-label="Название" />
        </DialogContent>
      </Dialog>
    </>
  );
}

it.each([100, 200])(
  "keeps a toast off the header's buttons, and its words in lines, with text at %i %%",
  async (percent) => {
    await page.viewport(390, 844);
    document.documentElement.style.fontSize = `${percent}%`;
    const { getByRole, getByText } = render(
      <>
        <ToastHost />
        <PageHeader title="Тема" />
      </>,
    );
    toast.error("Не удалось открыть", { action: { label: "Перезагрузить", onClick: () => {} } });
    const text = await waitFor(() => getByText("Не удалось открыть"));
    // The toast is measured at rest, not on its way in. An animation that repeats forever never
    // settles its finished promise, so none may run on this page.
    await Promise.all(document.getAnimations().map((animation) => animation.finished));
    const back = getByRole("button", { name: "Назад" }).getBoundingClientRect();
    const note = text.closest("[data-toast]")!.getBoundingClientRect();
    expect(note.top).toBeGreaterThanOrEqual(back.bottom);
    expect([note.left >= 0, note.right <= 390]).toEqual([true, true]);
    // At most two lines. With a line height of 20 the limit is 41, which two lines of 40 meet and
    // three of 60 do not; the extra pixel leaves room for clientHeight being rounded.
    expect(text.clientHeight).toBeLessThanOrEqual(
      2 * Number.parseFloat(getComputedStyle(text).lineHeight) + 1,
    );
    // The root element lies outside what cleanup unmounts, so the size has to be taken back here,
    // or later tests would measure enlarged text.
    document.documentElement.style.removeProperty("font-size");
  },
);

it("cuts no title or hint with text at 200 %", async () => {
  await page.viewport(390, 844);
  document.documentElement.style.fontSize = "200%";
  const hint = "Пуш, когда тот, с кем у вас есть личный чат, пишет на Стене. Его можно заглушить";
  const { getByRole, getByText } = render(
    <>
      <PageHeader title="Перенос секретных чатов" right={<button type="button">Сохранить</button>} />
      <SettingsRow label="Стена" hint={hint} />
    </>,
  );
  for (const text of [getByRole("heading"), getByText(hint)]) {
    // The scroll size counts text that runs past the box, the client size only the box itself, so
    // a difference of 0 in both directions means that nothing is cut.
    expect([text.scrollWidth - text.clientWidth, text.scrollHeight - text.clientHeight]).toEqual([0, 0]);
  }
  document.documentElement.style.removeProperty("font-size");
});

describe("dialogs", () => {
  it("take the focus, close with an Escape that is used up, and give the focus back", async () => {
    const unused = vi.fn();
    // On window this runs after the handlers further in, and so sees whether one of them called
    // preventDefault. unused records the keys that none of them claimed.
    const onKey = (event: KeyboardEvent) => !event.defaultPrevented && unused(event.key);
    window.addEventListener("keydown", onKey);
    const { getByRole, queryByRole } = render(<Screen />);
    const opener = getByRole("button", { name: "Открыть" });
    await userEvent.click(opener);
    expect(document.activeElement).toBe(getByRole("textbox"));
    await userEvent.keyboard("{Escape}");
    await waitFor(() => expect(queryByRole("dialog")).toBeNull());
    expect(unused).not.toHaveBeenCalled();
    expect(document.activeElement).toBe(opener);
    window.removeEventListener("keydown", onKey);
  });

  it("leave the focus with the chat that they opened", async () => {
    const { getByRole, queryByRole } = render(
      <>
        <Screen />
        <textarea />
      </>,
    );
    await userEvent.click(getByRole("button", { name: "Открыть" }));
    await userEvent.keyboard("{Escape}");
    // Plays a chat that takes the focus as the dialog closes. It is looked up by tag because the
    // dialog's own field is a textbox too and may still be there.
    afterPaint(() => document.querySelector("textarea")!.focus());
    await waitFor(() => expect(queryByRole("dialog")).toBeNull());
    await new Promise((resolve) => setTimeout(resolve, 50)); // the dialog gives it back a moment after it is gone
    expect(document.activeElement).toBe(getByRole("textbox"));
  });

  it("are sheets at the lower edge of narrow pages and stand in the middle of wide ones", async () => {
    for (const [width, height] of [
      [390, 844],
      [1280, 800],
    ] as const) {
      await page.viewport(width, height);
      const { getByRole, unmount } = render(<Screen />);
      await userEvent.click(getByRole("button", { name: "Открыть" }));
      const dialog = getByRole("dialog");
      await Promise.all(dialog.getAnimations().map((animation) => animation.finished));
      const box = dialog.getBoundingClientRect();
      // A sheet touches the left, right and lower edges. A centred box has equal margins, so its
      // opposite edges add up to the window's size, as in 420 + 860 = 1280.
      if (width < 768) expect([box.left, box.right, box.bottom]).toEqual([0, width, height]);
      else expect([box.left + box.right, Math.round(box.top + box.bottom)]).toEqual([width, height]);
      unmount();
    }
  });

  it("are marked, scrim and all, for a panel below that closes with presses outside itself", async () => {
    const { getByRole } = render(<Screen />);
    await userEvent.click(getByRole("button", { name: "Открыть" }));
    const pressed = [getByRole("textbox"), document.querySelector(".dialog-scrim")];
    expect(pressed.map((element) => element?.closest("[data-keep-panel]"))).not.toContain(null);
  });

  it("leave toasts over them to be tapped: one tap dismisses, one on the button acts too", async () => {
    const act = vi.fn();
    const { getByRole, getByText, queryByText } = render(<Screen />);
    await userEvent.click(getByRole("button", { name: "Открыть" }));
    const field = getByRole("textbox");
    // Without an end of its own, this toast cannot time out, so its going away shows that the tap
    // worked.
    toast("Скопировано", { duration: Number.POSITIVE_INFINITY });
    toast.error("Не удалось отправить", { action: { label: "Повторить", onClick: act } });

    await userEvent.click(await waitFor(() => getByText("Скопировано")));
    await waitFor(() => expect(queryByText("Скопировано")).toBeNull());
    expect(act).not.toHaveBeenCalled();
    await userEvent.click(getByText("Повторить"));
    await waitFor(() => expect(queryByText("Не удалось отправить")).toBeNull());
    expect(act).toHaveBeenCalledOnce();

    // The taps on the toasts neither closed the dialog nor drew the focus from its field.
    expect(getByRole("dialog")).toBeTruthy();
    expect(document.activeElement).toBe(field);
  });
});

describe("askConfirm", () => {
  // Searches the page and not a render result, as askConfirm puts up its question without a tree
  // from the test. Clicks on the locator wait until the question is there.
  const question = () => page.getByRole("alertdialog");

  it.each([
    ["Удалить", true],
    ["Отмена", false],
  ])("answers a tap on %s with %s and leaves nothing behind", async (label, answer) => {
    const children = document.body.childElementCount;
    // Not awaited yet: the promise settles only with an answer, which the next line gives.
    const asked = askConfirm("Удалить чат?", { ok: "Удалить" });
    await question().getByRole("button", { name: label }).click();
    expect(await asked).toBe(answer);
    await waitFor(() => expect(document.body.childElementCount).toBe(children));
  });

  it("asks over an open dialog and leaves that as it was", async () => {
    const { getByRole } = render(<Screen />);
    await userEvent.click(getByRole("button", { name: "Открыть" }));
    for (const answer of [true, false]) {
      const asked = askConfirm("Удалить группу?", { ok: "Удалить" });
      // Escape must not be sent before the question is up, or it would reach the dialog underneath
      // and close that.
      await expect.element(question()).toBeVisible();
      if (answer) await question().getByRole("button", { name: "Удалить" }).click();
      else await userEvent.keyboard("{Escape}");
      expect(await asked).toBe(answer);
      await waitFor(() => expect(document.activeElement).toBe(getByRole("textbox")));
    }
  });

  it("asks once, however often a button is pressed before the question stands there", async () => {
    const asked = [1, 2].map(() => askConfirm("Удалить чат?", { ok: "Удалить" }));
    await question().getByRole("button", { name: "Удалить" }).click();
    // The first call owns the question and gets its answer; the second gets false, although the
    // button pressed was a yes.
    expect(await Promise.all(asked)).toEqual([true, false]);
    await waitFor(() => expect(document.querySelector("[role=alertdialog]")).toBeNull());
  });

  it("takes Escape for a no", async () => {
    const asked = askConfirm("Открыть?", { danger: false });
    await expect.element(question()).toBeVisible();
    await userEvent.keyboard("{Escape}");
    expect(await asked).toBe(false);
  });
});

describe("placeholders", () => {
  it("play in boxes that have room for it", async () => {
    const { container } = render(
      <>
        <SkeletonLoader style={{ width: 200, height: 30 }} />
        <SkeletonLoader style={{ width: 200, height: 150 }} />
      </>,
    );
    // Of the two boxes, the one 30 high stays without a canvas; the one 150 high gets an animation
    // of 120 by 120.
    await waitFor(() => expect(container.querySelectorAll("canvas")).toHaveLength(1));
    const square = container.querySelector<HTMLElement>("[data-skeleton-animation]")!;
    expect([square.offsetWidth, square.offsetHeight]).toEqual([120, 120]);
  });

  it("toss a ball in the theme's main colour, where it can be read", () => {
    const ball = () => {
      // Goes to the fill ("fl") of the first shape in the first layer and scales its parts, kept
      // from 0 to 1, up to 255. Each call recolours anew, so it picks up the current --primary.
      const fill = recolorSkeleton().layers[0]!.shapes[0]!.it.find((item) => item.ty === "fl")!;
      return (fill.c as { k: number[] }).k.map((part) => Math.round(part * 255));
    };
    const root = document.documentElement;
    root.style.setProperty("--primary", "0 100% 50%");
    expect(ball()).toEqual([255, 0, 0, 255]);
    root.style.setProperty("--primary", "#ff0000");
    // The hex form is not taken over as red: the ball gets a fixed colour instead, while the bare
    // hsl numbers above were understood.
    expect(ball()).toEqual([47, 91, 83, 255]);
  });
});

it("shows the animated picture where the browser refuses to play a video", async () => {
  // Answers play as a browser does that forbids autoplay. The spy sits on the prototype because
  // the video element does not exist yet, and so it has to be restored at the end.
  const play = vi
    .spyOn(HTMLMediaElement.prototype, "play")
    .mockRejectedValue(new DOMException("", "NotAllowedError"));
  const { container } = render(<LoopVideo src="/a.mp4?sig=1" poster={PICTURE} className="size-10" />);
  await waitFor(() => expect(container.querySelector("video")).not.toBeNull());
  const video = container.querySelector("video")!;
  expect([video.muted, video.defaultMuted]).toEqual([true, true]);
  // The event is sent again on each attempt, as the refusal arrives through a rejected promise and
  // the swap to the picture follows later.
  await waitFor(() => {
    video.dispatchEvent(new Event("loadeddata"));
    expect(container.querySelector("video")).toBeNull();
    expect(container.querySelector('img[src="/a.mp4.webp?sig=1"]')).not.toBeNull();
  });
  play.mockRestore();
});
