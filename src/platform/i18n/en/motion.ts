/** The ways in which an opening chat enters. */
export default {
  Обычные: "Standard",
  Сдвиг: "Slide",
  Глубина: "Depth",
  Подъём: "Lift",
  Шторка: "Sheet",
  "Без анимации": "No animation",
};
