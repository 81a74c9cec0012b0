import { compressOnce } from "@/platform/pictures";
import type { Attachment } from "../types";

/** What goes up of a picked file. */
export const fileToUpload = ({ file, isRaw }: Attachment): File | Promise<File> =>
  isRaw ? compressOnce(file) : file;
