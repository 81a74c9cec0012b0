/** How long things take at most, in ms. Tests over many messages run with shorter ones. */
export const waits = {
  /** After this long without an answer a sync finds out whether a message has arrived. */
  answer: 20_000,
  /** A sync without an answer is given up, so that the next one can start. */
  sync: 30_000,
  /** Between two syncs that only confirm what frames have shown: in a rain of messages each would cost as much as its row. */
  confirm: 1000,
  /** Between two syncs of the open chat, without live events and with them. */
  poll: 3000,
  connectedPoll: 30_000,
  /** Unsent messages show in the chat list only after this time: most have arrived by then. */
  listed: 1000,
  /** The deletion of a row: its effect, the collapse, and a little more. */
  leaving: 900 + 340 + 50,
  /** So long the user may take a deletion back. */
  undo: 5000,
};

export const setWaits = (changes: Partial<typeof waits>): void => void Object.assign(waits, changes);
