const endsIn = (ending: string) => {
  const pattern = new RegExp(`\\.${ending}(?:\\?|$)`, "i");
  return (url: string): boolean => pattern.test(url);
};

/** What a sticker's address says about its file. */
export const isTgsUrl = endsIn("tgs");
export const isWebmUrl = endsIn("webm");
export const isMp4Url = endsIn("mp4");
