/**
 * Asks for what the first screen shows while the client itself is still on its way: on a slow line both take a second.
 * The build writes this file into the page, so it can import nothing; `src/server/http/early.ts` takes the replies.
 */
(function askFirst() {
  const page = window as unknown as { velkFirst?: object };
  try {
    const access = localStorage.getItem("access_token");
    const { apiOrigins } = JSON.parse(document.getElementById("velk-config")!.textContent!);
    if (!access || !apiOrigins) return;
    const headers = { "Content-Type": "application/json", Authorization: `Bearer ${access}` };
    // a stored chat list is drawn first; without one the first screen waits for these replies
    const isAwaited = !localStorage.getItem("cache_user");
    const ask = (path: string) => {
      const url = `${apiOrigins[0]}/api${path}`;
      const reply = fetch(`${url}?_=${Date.now().toString(36)}`, { headers, cache: "no-store" });
      // reading a long list takes a while, and now the page has nothing else to do
      const record = isAwaited ? reply.then((given) => (given.ok ? given.json() : null)) : undefined;
      // the client hears of a failure when it takes the reply
      for (const outcome of [reply, record]) outcome?.catch(() => {});
      return [url, { reply, record, authorization: headers.Authorization }];
    };
    page.velkFirst = Object.fromEntries(
      ["/profiles/current/", "/chats/", "/messages/unread_count/"].map(ask),
    );
  } catch {
    // without these replies the client sends the requests itself
  }
})();
