/** As many as 64 whole stickers have: more would hold up the page while they are unpacked. */
const MOST_PIXELS = 64 * 512 ** 2;

/** Looks at the picture's head only. */
const pixelsOf = (source: string): Promise<number> =>
  new Promise((resolve) => {
    const picture = new Image();
    picture.onload = () => resolve(picture.naturalWidth * picture.naturalHeight);
    picture.onerror = () => resolve(0); // nor will a player draw it
    picture.src = source;
  });

/** Fails when the pictures inside an animation are larger than any sticker needs. */
export async function checkPictures(sources: readonly string[]): Promise<void> {
  const sizes = await Promise.all(sources.map(pixelsOf));
  if (sizes.reduce((sum, pixels) => sum + pixels, 0) > MOST_PIXELS) throw new Error("pictures too large");
}
