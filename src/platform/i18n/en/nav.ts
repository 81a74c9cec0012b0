/**
 * Moving between sections, the choice of top, middle or bottom, and the mini player with its empty
 * state.
 */
export default {
  Разделы: "Sections",
  "Новых постов: {n}": "New posts: {n}",
  Сверху: "Top",
  "По центру": "Middle",
  Снизу: "Bottom",
  "Открыть «Музыку»": "Open Music",
  "Ничего не воспроизводится": "Nothing is playing",
  "Закрыть мини-плеер": "Close the mini player",
  "Мини-плеер поверх окон": "Mini player on top of other windows",
};
