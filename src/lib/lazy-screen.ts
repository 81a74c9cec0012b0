import { type ComponentType, type LazyExoticComponent, lazy } from "react";

export type LazyScreen<Props> = LazyExoticComponent<ComponentType<Props>> & {
  /** Fetches the screen's code without showing it; a failure is met again when it is shown. */
  prefetch(): void;
};

/** React's `lazy` for the few screens that are fetched before anybody opens them. */
export function lazyScreen<Props>(load: () => Promise<{ default: ComponentType<Props> }>): LazyScreen<Props> {
  return Object.assign(lazy(load), { prefetch: () => void load().catch(() => {}) });
}
