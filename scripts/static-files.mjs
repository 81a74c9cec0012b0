/** Shared by all that serve a built client: the local service and the desktop shell. */
import { extname, resolve, sep } from "node:path";

/** @type {Record<string, string>} */
export const CONTENT_TYPES = {
  ".html": "text/html; charset=utf-8",
  ".js": "text/javascript; charset=utf-8",
  ".mjs": "text/javascript; charset=utf-8",
  ".css": "text/css; charset=utf-8",
  ".json": "application/json; charset=utf-8",
  ".map": "application/json; charset=utf-8",
  ".webmanifest": "application/manifest+json; charset=utf-8",
  ".svg": "image/svg+xml",
  ".txt": "text/plain; charset=utf-8",
  ".wasm": "application/wasm",
  ".png": "image/png",
  ".jpg": "image/jpeg",
  ".webp": "image/webp",
  ".gif": "image/gif",
  ".ico": "image/x-icon",
  ".woff2": "font/woff2",
  ".mp3": "audio/mpeg",
  ".m4a": "audio/mp4",
  ".ogg": "audio/ogg",
  ".wav": "audio/wav",
  ".mp4": "video/mp4",
  ".webm": "video/webm",
};

/** @param {string} path */
export function contentTypeOf(path) {
  return CONTENT_TYPES[extname(path)] ?? "application/octet-stream";
}

/**
 * Where a decoded path of an address leads, or nothing when that is the folder itself or lies outside.
 * @param {string} folder @param {string} path
 */
export function placeInside(folder, path) {
  const root = resolve(folder);
  const place = resolve(root, `.${sep}${path}`);
  return !path.includes("\0") && place.startsWith(root + sep) ? place : null;
}

/**
 * Headers that belong to a type of file in every answer.
 * @param {string} type
 * @returns {Record<string, string>}
 */
export function headersOf(type) {
  return {
    "Content-Type": type,
    "X-Content-Type-Options": "nosniff",
    // inside a stranger's page the client could be shown under that page's name
    ...(type.startsWith("text/html") && { "Content-Security-Policy": "frame-ancestors 'none'" }),
  };
}
