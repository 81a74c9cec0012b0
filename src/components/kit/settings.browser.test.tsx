/*
 * Measures settings rows in a real browser with the app's stylesheet loaded, because heights, icon
 * widths and cut lines exist only after layout. One test compares the rows' sizes in two themes,
 * the other squeezes a row into 300 px and presses it.
 */
import "@/styles/index.css";
import { cleanup, render, screen } from "@testing-library/react";
import { Bell, Radio } from "lucide-react";
import { afterEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { BUILTIN_THEMES, selectTheme } from "@/stores/theme";
import { SettingsCard, SettingsRow } from ".";

const showTheme = (id: string) => selectTheme(BUILTIN_THEMES.find((theme) => theme.id === id)!, false);
afterEach(cleanup);

it.each([
  ["mint", 51, 19],
  ["light", 56, 20],
])("draws rows in the look of %s", (theme, height, icon) => {
  showTheme(theme);
  const { container } = render(
    <SettingsCard>
      <SettingsRow icon={Bell} label="Звук" value={0} />
      <SettingsRow icon={Radio} label="Эфир" onClick={() => {}} />
    </SettingsCard>,
  );
  const [sound, radio] = container.firstElementChild!.children;
  expect(sound).toHaveProperty("offsetHeight", height);
  // Zero is still drawn: the row leaves out a value only when it is null or undefined.
  expect(sound?.textContent).toBe("Звук0");
  // an icon without a counterpart stays a line icon in every look
  expect(radio?.querySelector("svg")?.getBoundingClientRect().width).toBe(icon);
  expect(sound?.querySelector(".lucide") === null).toBe(theme === "mint");
});

it("cuts a long hint after its third line, and needs no chevron to be pressed", async () => {
  const press = vi.fn();
  const hint = "Очень длинная подсказка. ".repeat(20);
  render(
    <div style={{ width: 300 }}>
      <SettingsRow label="Выйти" hint={hint} trailing={null} onClick={press} />
    </div>,
  );
  const row = screen.getByRole("button");
  const lines = screen.getByText(hint.trim());
  // Visible height divided by line height gives the number of lines; precision 0 tolerates less
  // than half a line.
  expect(lines.clientHeight / Number.parseFloat(getComputedStyle(lines).lineHeight)).toBeCloseTo(3, 0);
  // With `trailing` null and no icon, only the span with the words is left.
  expect(row.children).toHaveLength(1);
  await userEvent.click(row);
  expect(press).toHaveBeenCalledOnce();
});
