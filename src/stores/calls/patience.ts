/**
 * How long this side waits before it ends a call by itself, or makes a link anew: what is sent while the socket is down
 * is lost, also the news that the call is over.
 */
export const patience = {
  /** Longer than the server lets anybody ring. */
  ringMs: 60_000,
  /** In a group's call without a link to anybody: longer than all tries to make one anew. */
  aloneMs: 45_000,
  /** The same without a socket: by then the server has given the own place away, and no link can be made. */
  cutOffMs: 20_000,
  /** For an answer from a socket that may be dead: longer than the socket takes to notice that itself. */
  deafMs: 12_000,
  /** In a group's call, until the link to somebody stands: longer than slow networks need. */
  linkMs: 15_000,
};

/** For tests, which can't wait a minute. */
export const setCallPatience = (fields: Partial<typeof patience>): void =>
  void Object.assign(patience, fields);
