import { loadableFileUrl } from "@/platform/host";

/** Reads a file of the phone into the page; the type falls back to what the data says, then to the given one. */
export async function readDeviceFile(
  path: string,
  { name, type, fallbackType }: { name: string; type?: string; fallbackType: string },
): Promise<File> {
  const reply = await fetch(loadableFileUrl(path));
  if (!reply.ok) throw new Error(`HTTP ${reply.status}`);
  const content = await reply.blob();
  return new File([content], name, { type: type || content.type || fallbackType });
}
