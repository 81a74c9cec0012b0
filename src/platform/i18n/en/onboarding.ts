/** The first run on a device. */
export default {
  "Выберите язык": "Choose your language",
  "Язык интерфейса. Поменять можно в профиле.": "The language of the app. You can change it in your profile.",
  "Выберите тему": "Choose a theme",
  "Как выглядит приложение. Темы можно менять и устанавливать чужие.":
    "How the app looks. You can switch themes and install other people's.",
  "Выберите ауру": "Choose your aura",
  "Цвет ауры видят собеседники, пока вы в сети.":
    "People you chat with see your aura's colour while you're online.",
};
