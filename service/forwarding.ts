import type { Server } from "node:http";
import { connect } from "node:net";
import type { Duplex } from "node:stream";

/**
 * Forwards web sockets below `path` to another host: broadcast pages look for theirs on the host that served them.
 * Returns what ends the open ones, since closing the server doesn't.
 */
export function forwardSockets(server: Server, path: string, origin: string): () => void {
  const { hostname, port } = new URL(origin);
  const open = new Set<Duplex>();
  server.on("upgrade", (request, near: Duplex, head) => {
    near.on("error", () => near.destroy());
    if (!request.url?.startsWith(path)) {
      near.end("HTTP/1.1 404 Not Found\r\nConnection: close\r\nContent-Length: 0\r\n\r\n");
      return;
    }
    const far = connect(Number(port || 80), hostname, () => {
      const headers = request.rawHeaders.map((text, at) => (at % 2 === 0 ? `${text}: ` : `${text}\r\n`));
      far.write(`GET ${request.url} HTTP/1.1\r\n${headers.join("")}\r\n`);
      far.write(head);
      far.pipe(near).pipe(far);
    });
    open.add(near);
    far.on("error", () => near.destroy());
    far.on("close", () => near.destroy());
    near.on("close", () => {
      open.delete(near);
      far.destroy();
    });
  });
  return () => {
    for (const socket of open) socket.destroy();
  };
}
