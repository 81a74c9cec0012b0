/** Bots' mini apps: the catalogue, and what stands around an open one. */
export default {
  "Пока ни у одного бота нет мини-приложения. Своё можно подключить в студии: бот → «Мини-приложение».":
    "No bot has a mini app yet. You can add your own in the studio: bot → “Mini app”.",
  "Найти приложение": "Find an app",
  "Мини-приложения делают боты: это их страницы, открытые внутри OVK. Перед первым запуском приложение спросит разрешение узнать ваш ник и аватар.":
    "Mini apps come from bots: they are the bots' own pages, opened inside OVK. Before an app opens for the first time, it asks to see your nickname and picture.",
  "{n} пользователь|{n} пользователя|{n} пользователей": "{n} user|{n} users",
  "Открыть приложение": "Open app",
  Приложение: "App",
  "мини-приложение": "mini app",
  Ещё: "More",
  Обновить: "Reload",
  "Открыть в браузере": "Open in browser",
  "Развернуть {name}": "Open {name}",
  "Закрыть {name}": "Close {name}",
  Продолжить: "Continue",
  "Мини-приложение закрыто: оно мешало работе": "The mini app was closed: it was getting in the way",
  "Мини-приложение @{bot} откроется внутри OVK и узнает ваш ник и аватар. Открыть?":
    "The mini app of @{bot} will open inside OVK and see your nickname and picture. Open it?",
};
