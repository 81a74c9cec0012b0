import { compressImage } from "./compress";

const small = new WeakMap<File, Promise<File>>();

/** A photo as it is to be uploaded. Whoever asks for the same one again, also meanwhile, gets the same file. */
export function compressOnce(file: File): Promise<File> {
  const known = small.get(file) ?? compressImage(file);
  small.set(file, known);
  return known;
}
