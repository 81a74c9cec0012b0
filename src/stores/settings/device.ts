import { useEffect, useState } from "react";
import { listen } from "@/platform/cleanup";
import { on, raise } from "@/platform/events";
import { readStored, writeStored } from "@/platform/storage";

/** On until somebody switches them off; every other setting starts off. */
const ON_BY_DEFAULT: ReadonlySet<string> = new Set(["sfx_send", "wallpaper_anim", "aura_anim"]);

const PREFIX = "velk:setting:";
const storageKey = (key: string) => PREFIX + key;

/** A switch of this device; it survives a sign-out. */
export function readSetting(key: string): boolean {
  const stored = readStored(storageKey(key));
  return stored === null ? ON_BY_DEFAULT.has(key) : stored === "1";
}

export function writeSetting(key: string, value: boolean): void {
  writeStored(storageKey(key), value ? "1" : "0", "device");
  raise("velk:setting", { key, value });
}

export function useSetting(key: string): boolean {
  const [value, setValue] = useState(() => readSetting(key));
  // the event's value, not the stored one: the storage may be full
  useEffect(() => on("velk:setting", (change) => change.key === key && setValue(change.value)), [key]);
  return value;
}

// what is switched in another tab holds in this one
if (typeof window !== "undefined") {
  listen(window, "storage", ({ key: stored }: StorageEvent) => {
    if (!stored?.startsWith(PREFIX)) return;
    const key = stored.slice(PREFIX.length);
    raise("velk:setting", { key, value: readSetting(key) });
  });
}
