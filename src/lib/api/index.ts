// Placeholder until the operations are built: the door's names stand, their types come with them.

export {
  ApiError,
  getFreshAccessToken,
  hasAccessToken,
  isUploadCancelled,
  mediaUrl,
  uploadTargets,
  WS_URLS,
} from "@/lib/http";
export type * from "./records";

// biome-ignore lint/suspicious/noExplicitAny: replaced by the typed operations
export const api: Record<string, (...input: any[]) => Promise<any>> = new Proxy(
  {},
  { get: (_, name) => () => Promise.reject(new Error(`${String(name)}: not built yet`)) },
);
