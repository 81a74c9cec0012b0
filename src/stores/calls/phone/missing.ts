/** What only the page's own engines have: the phone's plugin draws all films by itself, and shows no screen of its own. */
export const ONLY_IN_PAGES = {
  localVideo: null,
  screenOn: false,
  screenAudioOn: false,
  canScreen: false,
  screenUnavailable: false,
  micMissing: false,
  micMissingReason: undefined,
} as const;
export type OnlyInPages = typeof ONLY_IN_PAGES;
