import type { WindowState } from "@/components/conversation/window";

/** Why one can't write in a secret chat. Until its key can be used here nobody can, so nothing stands here. */
export function SecretLine(_: { state: WindowState }) {
  return null;
}
