/** Offered where people choose their colour; the server takes any. */
export const AURA_PALETTE = [
  "#ff6a00",
  "#ff2d2d",
  "#ff3fa4",
  "#b44dff",
  "#5b6cff",
  "#1fb6ff",
  "#00e0c6",
  "#35d07f",
  "#b8f000",
  "#ffd400",
  "#ffffff",
  "#ffb37a",
] as const;
