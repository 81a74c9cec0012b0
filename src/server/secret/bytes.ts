export type Bytes = Uint8Array<ArrayBuffer>;

/** Arguments of one call are limited in number. */
const CHUNK = 0x8000;

export function toBase64(source: ArrayBuffer | Bytes): string {
  const bytes = new Uint8Array(source);
  let binary = "";
  for (let at = 0; at < bytes.length; at += CHUNK)
    binary += String.fromCharCode(...bytes.subarray(at, at + CHUNK));
  return btoa(binary);
}

/** Reads the standard alphabet, padded or not. */
export function fromBase64(text: string): Bytes {
  return Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0));
}

export function toUtf8(text: string): Bytes {
  return new TextEncoder().encode(text);
}

export function randomBytes(length: number): Bytes {
  return crypto.getRandomValues(new Uint8Array(length));
}
