import type { WindowState } from "@/components/conversation/window";

/** Somebody's card; nobody opens their own. It comes with the cards of people. */
export function openUserProfile(_state: WindowState, _userId: string): void {}
