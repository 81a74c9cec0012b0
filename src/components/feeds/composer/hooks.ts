import { useStore } from "@/platform/store";
import type { PostDesk } from "./PostDesk";

/** Whoever writes waits meanwhile. */
export const useIsPublishing = ({ publication }: PostDesk): boolean =>
  useStore(publication, ({ running }) => running > 0);
