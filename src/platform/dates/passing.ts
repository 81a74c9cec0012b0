import { useEffect, useState } from "react";
import { after, listen } from "@/platform/cleanup";

const MINUTE_MS = 60_000;
/** Browsers may fire a timer a little early: without this the text would still be the old one. */
const MARGIN_MS = 50;

function msUntilMidnight(now = new Date()): number {
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1).getTime() - now.getTime();
}

const today = (): string => new Date().toDateString();
const minute = (): number => Math.floor(Date.now() / MINUTE_MS);
const msUntilNextMinute = (): number => MINUTE_MS - (Date.now() % MINUTE_MS);

function usePassing<T>(read: () => T, msUntilNext: () => number): T {
  const [now, setNow] = useState(read);
  useEffect(() => {
    let stopWaiting = () => {};
    const wait = () => {
      stopWaiting();
      stopWaiting = after(msUntilNext() + MARGIN_MS, renew);
    };
    const renew = () => {
      setNow(read);
      wait();
    };
    wait();
    // timers stand still while a device sleeps
    const stopListening = listen(document, "visibilitychange", renew);
    return () => {
      stopWaiting();
      stopListening();
    };
  }, [read, msUntilNext]);
  return now;
}

/** The date, renewed at midnight: "today" becomes "yesterday". */
export const useToday = (): string => usePassing(today, msUntilMidnight);

/** For texts such as "5 minutes ago", which grow old by themselves. */
export const useMinute = (): number => usePassing(minute, msUntilNextMinute);
