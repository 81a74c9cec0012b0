/** `String.fromCharCode` takes a limited number of arguments. */
const CHUNK = 0x8000;

export function toBase64(source: ArrayBuffer | Uint8Array<ArrayBuffer>): string {
  const bytes = new Uint8Array(source);
  let binary = "";
  for (let at = 0; at < bytes.length; at += CHUNK)
    binary += String.fromCharCode(...bytes.subarray(at, at + CHUNK));
  return btoa(binary);
}

/** Reads the standard alphabet, padded or not. */
export const fromBase64 = (text: string): Uint8Array<ArrayBuffer> =>
  Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0));
