// @ts-check
{
  /** @type {{ texts: typeof import("./texts").REPORT_TEXTS, origins: string[] }} */
  const { texts, origins } = JSON.parse(document.getElementById("values")?.textContent ?? "");
  /** @type {import("@/platform/host").DesktopBridge | undefined} */
  const bridge = Reflect.get(globalThis, "desktopBridge");

  // Counted for each request: a server that stays silent is aborted after a minute and the next
  // origin is tried, so three silent ones take about three minutes to reach the failure line.
  const REQUEST_TIMEOUT_MS = 60_000;
  const NOTE = "Отчёт из меню компьютера: окно OVK не отвечало (электронная оболочка)";

  const find = (/** @type {string} */ id) => /** @type {HTMLElement} */ (document.getElementById(id));
  const description = /** @type {HTMLTextAreaElement} */ (find("description"));
  const send = /** @type {HTMLButtonElement} */ (find("send"));

  const asked = new URLSearchParams(location.search).get("lang") ?? "";
  // An own key is required because a name such as `toString` is inherited by any object and would
  // pass a plain lookup. `ko` stays `ko`, `de` becomes `ru`.
  const lang = /** @type {keyof typeof texts} */ (Object.hasOwn(texts, asked) ? asked : "ru");
  const text = texts[lang];
  document.documentElement.lang = lang;
  find("heading").textContent = text.heading;
  find("hint").textContent = text.hint;
  description.placeholder = text.placeholder;
  description.setAttribute("aria-label", text.placeholder);
  send.textContent = text.send;
  find("reload").textContent = text.reload;

  const post = (/** @type {string} */ address, /** @type {RequestInit} */ request) =>
    fetch(address, { method: "POST", signal: AbortSignal.timeout(REQUEST_TIMEOUT_MS), ...request });

  /** Gives no token when this origin renews none. */
  async function renewToken(/** @type {string} */ origin) {
    // Null ends the whole sending with the sign-in line. A refresh that can't connect throws
    // instead, and the loop in `sendReport` goes on to the next origin.
    const refresh = localStorage.getItem("refresh_token");
    if (!refresh) return null;
    const answer = await post(`${origin}/api/token/refresh/`, {
      headers: { "Content-Type": "application/json" },
      body: JSON.stringify({ refresh }),
    });
    if (!answer.ok) return null;
    const { access } = await answer.json().catch(() => ({}));
    // the client goes on with it
    if (access) localStorage.setItem("access_token", access);
    return /** @type {string | null} */ (access ?? null);
  }

  async function collect() {
    // Without a bridge, or when its call fails, the report still goes out with its shell parts
    // empty.
    const info = (await bridge?.reportInfo?.().catch(() => null)) ?? null;
    const pageLog = localStorage.getItem("velk:crashlog");
    const log = [
      ...(pageLog ? [`=== журнал страницы (последний сохранённый) ===\n${pageLog}`] : []),
      `=== ошибки страницы (оболочка) ===\n${(info?.pageErrors ?? []).join("\n")}`,
      `=== журнал оболочки (main.log) ===\n${info?.mainLog ?? ""}`,
    ].join("\n\n");
    const meta = {
      platform: "desktop",
      via: "shell-menu",
      ua: navigator.userAgent,
      ota: info?.ota ?? null,
      window: info?.window ?? null,
    };
    const words = description.value.trim();
    return { description: words ? `${words}\n\n${NOTE}` : NOTE, log, meta: JSON.stringify(meta) };
  }

  /** Gives the status line and whether the report has arrived. */
  async function sendReport() {
    const fields = await collect();
    // `report` reads this at each call, so a renewed token serves the retry and the origins after
    // it.
    let token = localStorage.getItem("access_token");
    const report = (/** @type {string} */ origin) => {
      const form = new FormData();
      for (const [name, value] of Object.entries(fields)) form.append(name, value);
      // No Content-Type here: the browser sets it for a form, with the boundary that separates the
      // fields.
      const headers = token ? { Authorization: `Bearer ${token}` } : undefined;
      return post(`${origin}/api/bugreports/`, { headers, body: form });
    };
    let lastError = "";
    for (const origin of origins) {
      try {
        let answer = await report(origin);
        // Renewed once per origin. A second 401 falls through to the status check below and ends
        // as `HTTP 401`.
        if (answer.status === 401) {
          token = await renewToken(origin);
          if (!token) return { line: text.noauth, hasArrived: false };
          answer = await report(origin);
        }
        if (answer.ok) {
          // The status alone decides that the report arrived; a body that isn't JSON only leaves
          // the id undefined.
          const { id } = (await answer.json().catch(() => null)) ?? {};
          bridge?.reportSent?.(id);
          return { line: text.ok, hasArrived: true };
        }
        lastError = `HTTP ${answer.status}`;
        // A refusal such as 404 ends the loop, while 502 lets the next origin try.
        if (answer.status < 500) break;
      } catch (error) {
        lastError = error instanceof Error ? error.message : String(error);
      }
    }
    return { line: text.fail + lastError, hasArrived: false };
  }

  find("reload").onclick = () => bridge?.reportReloadMain?.();
  // The button is off while a report is under way, so a second click can't send it twice. It comes
  // back after a failure, for another try.
  send.onclick = async () => {
    send.disabled = true;
    find("status").textContent = text.sending;
    const { line, hasArrived } = await sendReport();
    find("status").textContent = line;
    send.disabled = hasArrived;
  };
}
