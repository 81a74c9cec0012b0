/**
 * What one is told after forwarding: the number of chats reached, and a list of those that were
 * not.
 */
export default {
  "Переслано в чаты: {n}": "Forwarded to {n} chats",
  "Не переслано: {list}": "Not forwarded to: {list}",
};
