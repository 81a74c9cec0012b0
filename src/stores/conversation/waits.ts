/** How long things take at most, in ms. Tests over many messages run with shorter ones. */
export const waits = {
  /** A message without an answer counts as sent or failed by what the next sync says. */
  answer: 20_000,
  /** A sync without an answer may not hold up the next. */
  sync: 30_000,
  /** Between two syncs that only confirm what frames have shown: in a rain of messages each would cost as much as its row. */
  confirm: 1000,
  /** Between two syncs of the open chat, without live events and with them. */
  poll: 3000,
  connectedPoll: 30_000,
  /** Whatever goes out sooner is in the chat list before anybody could miss it there. */
  listed: 1000,
  /** The deletion of a row: its effect, the collapse, and a little more. */
  leaving: 900 + 340 + 50,
  /** So long the user may take a deletion back. */
  undo: 5000,
};

export const setWaits = (changes: Partial<typeof waits>): void => void Object.assign(waits, changes);
