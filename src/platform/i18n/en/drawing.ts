/** Cropping, painting on photos, graffiti. */
export default {
  "Кадрирование фото": "Crop photo",
  "Двигайте и щипком меняйте масштаб": "Drag to move, pinch to zoom",
  Масштаб: "Zoom",
  "Редактор фото": "Photo editor",
  "Отменить штрих": "Undo stroke",
  "Сбросить всё": "Reset everything",
  Применить: "Apply",
  Кадр: "Crop",
  Повернуть: "Rotate",
  Отразить: "Mirror",
  Свободно: "Free",
  "Толщина {n}": "Width {n}",
  Ластик: "Eraser",
  "Выбросить рисунок?": "Discard the drawing?",
  Выбросить: "Discard",
  "Нарисуйте что-нибудь": "Draw something first",
  "Холст для рисования": "Drawing canvas",
  Отменить: "Undo",
  Нарисовать: "Draw",
  "Здесь появятся ваши рисунки — их можно будет отправить снова.":
    "Your drawings will appear here, ready to be sent again.",
};
