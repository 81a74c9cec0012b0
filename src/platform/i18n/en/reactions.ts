/**
 * Reactions to messages and the choice of the one a double tap adds; the same gesture on that
 * message again takes it back.
 */
export default {
  Реакции: "Reactions",
  "Ещё реакции": "More reactions",
  "Двойной тап ставит": "A double tap adds",
  "Двойной тап по сообщению": "Double tap on a message",
  "Выберите реакцию": "Choose a reaction",
  "Второй тап по тому же сообщению ставит её, повторный двойной тап — снимает. Остальные реакции — в меню сообщения.":
    "Double-tap a message to add it, and again to take it back. You'll find the other reactions in the message's menu.",
};
