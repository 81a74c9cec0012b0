import { after } from "@/platform/cleanup";
import { lazyPart } from "@/platform/lazy";
import type { UpdateBannerProps } from "./UpdateBanner";

/** The chats come first. */
const WAIT_MS = 2500;

/** Offers a newer version of the app once one is known. */
export const UpdateBanner = lazyPart<UpdateBannerProps>(async () => {
  await new Promise<void>((resolve) => void after(WAIT_MS, resolve));
  return import("./UpdateBanner");
});
