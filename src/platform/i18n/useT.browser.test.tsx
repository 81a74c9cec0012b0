/*
 * Mounts one row that reads its text through `useT`, then switches languages to see it redrawn
 * without a new `render`.
 */
import { render, screen } from "@testing-library/react";
import { expect, it } from "vitest";
import { loadDictionary, setLanguage, useT } from "./index";

function Row() {
  const t = useT();
  return <p>{t("Отмена")}</p>;
}

it("a mounted screen follows the language, also when its texts arrive late", async () => {
  // Fixes the start, whatever language the browser prefers.
  setLanguage("ru");
  render(<Row />);
  expect(screen.getByText("Отмена")).toBeTruthy();
  setLanguage("ko");
  expect(await screen.findByText("취소")).toBeTruthy();
  await loadDictionary("en");
  setLanguage("en");
  expect(await screen.findByText("Cancel")).toBeTruthy();
});
