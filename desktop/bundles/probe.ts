import type { HostWindow } from "../host";

/** What `countDrawn` gives in place of a number. */
const NO_PAGE = -1;
const FAILED = -2;
export const SILENT = -3;

/** How much the client has drawn: the error screen lies outside its root, so that it doesn't count. */
export async function countDrawn(window: HostWindow | null, limitMs: number): Promise<number> {
  if (!window || window.isGone() || window.page().crashed) return NO_PAGE;
  let timer: NodeJS.Timeout | undefined;
  const silence = new Promise<number>((resolve) => {
    timer = setTimeout(() => resolve(SILENT), limitMs);
  });
  const answer = window.run('document.getElementById("root")?.childElementCount ?? 0').then(
    (count) => Number(count),
    () => FAILED,
  );
  return Promise.race([answer, silence]).finally(() => clearTimeout(timer));
}
