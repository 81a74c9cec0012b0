/*
 * Puts the sheet behind a dynamic import, for loading on demand.
 */
import { lazySheet } from "@/platform/lazy";

export const AddToCallSheet = lazySheet(() => import("./AddToCallSheet"));
