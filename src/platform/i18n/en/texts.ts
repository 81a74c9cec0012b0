/**
 * English for hidden, scrambled and copied texts, keyed by the Russian.
 */
export default {
  Спойлер: "Spoiler",
  "Нажмите, чтобы собрать": "Tap to unscramble",
  "Код скопирован": "Code copied",
};
