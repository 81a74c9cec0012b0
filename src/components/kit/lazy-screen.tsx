import { type ComponentType, type LazyExoticComponent, lazy } from "react";
import { messageOf } from "@/platform/errors";
import { type Load, lazyPart } from "@/platform/lazy";
import { leavePage } from "@/platform/links";
import { appLog } from "@/platform/log";
import { MissingPart } from "./MissingPart";
import { PageHeader } from "./PageHeader";

export type LazyScreen<Props> = LazyExoticComponent<ComponentType<Props>> & {
  /** Fetches the screen's code without showing it; a failure is met again when it is shown. */
  prefetch(): Promise<void>;
};

const MissingScreen = () => (
  <div className="relative h-full">
    <PageHeader title="" onBack={leavePage} />
    <MissingPart />
  </div>
);

/**
 * Like React's `lazy`, for routes. `lazy` alone never asks again for code that failed to load, and the error would take
 * down the whole client, music and calls included.
 */
export function lazyScreen<Props extends object>(load: Load<Props>): LazyScreen<Props> {
  const late: ComponentType<Props> = lazyPart(load, MissingScreen);
  const waitForCode = (error: unknown) => {
    appLog.warn(`screen: ${messageOf(error)}`);
    return { default: late };
  };
  return Object.assign(
    lazy(() => load().catch(waitForCode)),
    {
      prefetch: () =>
        load().then(
          () => {},
          () => {},
        ),
    },
  );
}
