/** What the server says about vibe and ideas. */
export default {
  "Баллы — целое число, не ноль": "Points are a whole number other than zero",
  "Причина — от 1 до 160 символов": "A reason needs 1 to 160 characters",
  "Длина шкалы — целое число от 1": "The bar length is a whole number from 1",
  "Название уровня — от 1 до 40 символов": "A level's name needs 1 to 40 characters",
  "Порог уровня — целое число от 1": "A level begins at a whole number from 1",
  "Цвет уровня задаётся как #rrggbb": "Write a level's colour as #rrggbb",
  "Пороги уровней должны различаться": "Two levels can't begin at the same score",
  "Вы уже подняли вайб этому человеку": "You've already raised this person's vibe",
  "Здесь вайб не поднять": "You can't raise the vibe here",
  "Идея — от 3 до 4000 символов": "An idea needs 3 to 4000 characters",
  "За свою идею не голосуют": "You can't vote on your own idea",
  "Вы уже голосовали за эту идею": "You've already voted on this idea",
  "Такой идеи больше нет": "This idea is gone",
};
