/*
 * Asks a started service for four emoji over HTTP and checks that each drawing is one complete
 * SVG, that the animation carries exactly that drawing in its first asset, and that unusable codes
 * get 404.
 */
import { expect, it } from "vitest";
import { startTestService } from "../test-service";

it("draws and animates every emoji, also one in a skin tone or newer than its pictures", async () => {
  const { service } = await startTestService();
  const load = (path: string) => fetch(`${service.origins[0]}/media/noto/${path}`);
  for (const code of ["2764_fe0f", "1f44b_1f3fd", "1f91d_1f3fb", "1fae8"]) {
    const picture = await load(`${code}/emoji.svg`);
    expect(picture.headers.get("Content-Type")).toBe("image/svg+xml");
    const svg = await picture.text();
    expect(svg).toMatch(/^<svg [\s\S]*<\/svg>$/);
    const { op, w, assets, layers } = await (await load(`${code}/lottie.r2.json`)).json();
    expect(Buffer.from(assets[0].p.split(",")[1], "base64").toString()).toBe(svg);
    expect({ w, layers: layers.length > 0, isShort: op > 0 && op < 120 }).toEqual({
      w: 512,
      layers: true,
      isShort: true,
    });
  }
  // With `%2f` the dots reach the service; a plain `../` would be resolved away by `fetch`.
  expect((await load("..%2f/emoji.svg")).status).toBe(404);
  expect((await load("zz/lottie.r2.json")).status).toBe(404);
});
