/** Shows what is transparent. */
export const CHECKERBOARD =
  "bg-[repeating-conic-gradient(rgb(128_128_128/22%)_0_25%,transparent_0_50%)] [background-size:28px_28px]";
