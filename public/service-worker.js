/*
 * An earlier web version kept the client in a caching worker. This file takes its place in those installs: it clears
 * the caches, removes itself and loads every open window anew from the server. Nothing registers a worker any more.
 */
self.addEventListener("install", () => self.skipWaiting());

async function retire() {
  await Promise.all((await caches.keys()).map((name) => caches.delete(name)));
  await self.registration.unregister();
  const windows = await self.clients.matchAll({ type: "window", includeUncontrolled: true });
  // not awaited: a window's new page could wait for this worker to have finished
  for (const client of windows) client.navigate(client.url).catch(() => {});
}
self.addEventListener("activate", (event) => event.waitUntil(retire()));
