/** The server keeps an animated picture as a video and names its poster after it: "….mp4.jpg". */
export function videoFromPoster(url: string): string | null {
  return url.match(/^(.*\.mp4)\.jpg(?:\?.*)?$/i)?.[1] ?? null;
}

/** The animated picture that stands in where a video may not play. */
export function animatedFallbackUrl(url: string): string {
  return url.replace(/\.mp4(\?.*)?$/i, ".mp4.webp$1");
}

export function isAnimatedMedia(file: Pick<File, "type" | "name">): boolean {
  return (
    file.type === "image/gif" ||
    file.type.startsWith("video/") ||
    /\.(?:gif|mp4|mov|m4v|webm|mkv)$/i.test(file.name)
  );
}
