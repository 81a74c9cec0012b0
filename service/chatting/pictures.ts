import { refuse, type Service } from "../context";
import { keyOf } from "../files";

/** The picture of a group or channel: an uploaded file that everybody may load, or none. */
export function pictureOf(service: Service, value: unknown): string | null {
  if (value === null || value === undefined || value === "") return null;
  const address = String(value);
  const key = address.startsWith("/media/") ? keyOf(address) : null;
  return key && service.files.get(key)?.open ? address : refuse(400, "Эту картинку нельзя поставить");
}
