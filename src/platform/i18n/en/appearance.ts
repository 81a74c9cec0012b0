/** The settings of how the client looks. */
export default {
  Встроенные: "Built-in",
  "Мои и установленные": "Mine and installed",
  "Пока пусто. Создайте свою тему или установите чужую по ссылке /t/…":
    "Nothing here yet. Make a theme of your own, or install one by its /t/… link",
  "Создать тему": "Create a theme",
  "Выбор запоминается в профиле и применяется на всех ваших устройствах. Своей темой можно поделиться ссылкой.":
    "Your choice is kept in your profile and applies on all your devices. You can share your own theme by link.",
  "Действия с темой «{name}»": "Actions for the theme “{name}”",
  "Удалить тему «{name}»? Она пропадёт и у тех, кто её установил.":
    "Delete the theme “{name}”? Those who installed it will lose it too.",
  "Тема удалена": "Theme deleted",
  "Тема убрана": "Theme removed",
  "установок: {n}": "installs: {n}",
  "Обводки тушью, жёсткие тени": "Ink outlines, hard shadows",
  "Полупрозрачные поверхности, размытие и свечение": "See-through surfaces, blur and glow",
  "Мягкие карточки, таблетки, зелёный с салатовым": "Soft cards and pills, green with lime",
  "Мягкие карточки, таблетки, тёмно-зелёный": "Soft cards and pills, dark green",
  "Белые карточки, тёмный текст": "White cards, dark text",
  "Почти чёрный фон": "An almost black background",
  "На этом устройстве": "On this device",
  "Одна тема на всех устройствах": "One theme on all devices",
  "Сменили тему здесь — сменится и на остальных": "Change it here, and the others change too",
  "Выключено: у этого устройства своя тема, смены на других его не трогают":
    "Off: this device keeps its own theme, whatever you choose on the others",
  "Анимации и эффекты": "Animations and effects",
  "В системе включено «Уменьшить движение» — без анимаций":
    "Your system asks for reduced motion: no animations",
  "Эффекты сообщений и действий, переходы между экранами, удаление":
    "Effects of messages and actions, screen transitions, deletion",
  "Выключено: всё появляется сразу, без движения и эффектов":
    "Off: everything appears at once, without motion or effects",
  "Анимация при запуске": "Start-up animation",
  "Логотип при открытии приложения": "The logo when the app opens",
  проба: "trial",
  "Переходы между экранами": "Screen transitions",
  "В системе включено «Уменьшить движение» — переходы без анимации":
    "Your system asks for reduced motion: screens change without animation",
  "Назад — свайпом от левого края": "Swipe from the left edge to go back",
  "На слабом телефоне — «Без анимации»: экраны меняются сразу":
    "On a slow phone choose “No animation”: screens change at once",
  "Общая лента: вкладка внизу и строка в списке чатов":
    "The feed for everybody: a tab below and a row in the chat list",
  "Идеи и предложения разработчику — строка в списке чатов":
    "Ideas and suggestions for the developer: a row in the chat list",
  "Положение меню": "Menu position",
  "Панель разделов у левого края: сверху, по центру или снизу":
    "The sections at the left edge: at the top, in the middle or at the bottom",
  "Анимация удаления": "Deletion animation",
  Вариант: "Variant",
  "Временная настройка: чтобы посмотреть каждую анимацию по очереди":
    "A temporary setting, to look at each animation in turn",
  Случайно: "Random",
  "Нижнее меню": "Bottom menu",
  "Перетащите вкладку, чтобы поменять порядок. Чаты и профиль убрать нельзя; убранное — строкой в списке чатов.":
    "Drag a tab to change the order. Chats and profile always stay; what you remove becomes a row in the chat list.",
  "Можно добавить": "You can add",
  "Стена выключена в «Разделах» ниже — её вкладки нет.":
    "The Wall is switched off under “Sections” below, so it has no tab.",
  "Как было": "As it was",
  "Убрать из меню: {name}": "Remove from the menu: {name}",
};
