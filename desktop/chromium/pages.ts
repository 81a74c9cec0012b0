import { readFileSync, writeFileSync } from "node:fs";
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { join } from "node:path";
import { headersOf } from "../../scripts/static-files.mjs";
import type { PageFile } from "../host";

type Answer = (address: string) => Promise<PageFile>;

function listen(server: Server, port: number): Promise<number> {
  return new Promise((resolve, reject) => {
    server.once("error", reject);
    server.listen(port, "127.0.0.1", () => resolve((server.address() as AddressInfo).port));
  });
}

/**
 * The client's pages on a port of this machine: a browser has no scheme of ours. What the client stores hangs on the
 * port, so that it is kept.
 */
export class PageServer {
  port = 0;
  answer: Answer | null = null;

  async start(folder: string): Promise<void> {
    const server = createServer(async (request, response) => {
      try {
        if (!this.answer) throw new Error("no pages yet");
        const { body, type } = await this.answer(`http://localhost:${this.port}${request.url}`);
        response.writeHead(200, { ...headersOf(type), "Cache-Control": "no-cache" }).end(body);
      } catch {
        response.writeHead(500).end();
      }
    });
    const file = join(folder, "page-port");
    let kept = 0;
    try {
      kept = Number(readFileSync(file, "utf8")) || 0;
    } catch {
      // the first start
    }
    this.port = await listen(server, kept).catch(() => listen(server, 0));
    if (this.port !== kept) writeFileSync(file, String(this.port));
  }
}
