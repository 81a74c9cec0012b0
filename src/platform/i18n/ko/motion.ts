/** The ways in which an opening chat enters. */
export default {
  Обычные: "기본",
  Сдвиг: "밀기",
  Глубина: "깊이",
  Подъём: "올라오기",
  Шторка: "시트",
  "Без анимации": "애니메이션 없음",
};
