import { compressImage } from "./compress";

const small = new WeakMap<File, Promise<File>>();

/** A photo as it is uploaded. Several calls for one file, also at the same time, compress it once. */
export function compressOnce(file: File): Promise<File> {
  const known = small.get(file) ?? compressImage(file);
  small.set(file, known);
  return known;
}
