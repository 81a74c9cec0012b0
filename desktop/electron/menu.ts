/*
 * Translates the shell's menu entries into an Electron template, submenus by recursion, and builds
 * the menu from it. Keys that an entry lacks are left out.
 */
import { Menu, type MenuItemConstructorOptions } from "electron";
import type { MenuEntry } from "../host";

function toTemplate(entries: MenuEntry[]): MenuItemConstructorOptions[] {
  return entries.map((entry) => {
    if (entry === "separator") return { type: "separator" };
    const { label, role, isEnabled = true, isTicked, keys, entries: inner, act } = entry;
    // Electron flips a checkbox before it calls `click`, so `act` gets the new state: an entry
    // ticked until now passes false.
    return {
      enabled: isEnabled,
      // a single "&" would underline the letter behind it
      ...(label !== undefined && { label: label.replaceAll("&", "&&") }),
      ...(role && { role }),
      ...(inner && { submenu: toTemplate(inner) }),
      ...(isTicked !== undefined && { type: "checkbox" as const, checked: isTicked }),
      // only shown: the shell registers its keys itself
      ...(keys && { accelerator: keys, registerAccelerator: false }),
      ...(act && { click: ({ checked }: { checked: boolean }) => act(checked) }),
    };
  });
}

export const buildMenu = (entries: MenuEntry[]): Menu => Menu.buildFromTemplate(toTemplate(entries));
