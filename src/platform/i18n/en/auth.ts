/** Signing in, creating an account, recovering one. */
export default {
  "ЛЮДИ.": "PEOPLE.",
  "СООБЩЕНИЯ.": "MESSAGES.",
  "БЛИЖЕ.": "CLOSER.",
  "народный мессенджер": "the people's messenger",
  "ВЫ КТО ТАКИЕ? Я ВАС ЗВАЛ! ЗАХОДИТЕ!": "WHO ARE YOU? I DID INVITE YOU! COME ON IN!",
  "Каждый проходит путь самурая, чтобы однажды стать тамагочи…":
    "Everyone walks the way of the samurai, only to end up a Tamagotchi…",
  "Не учатся ничему некоторые и учиться не хотят…": "Learn nothing, some do. And want to learn, they do not…",
  "На сметане мешон, на окошке стужен…": "Mixed with sour cream, cooled on the windowsill…",
  "Семь раз отмерь — один раз отправь…": "Measure twice, send once…",
  "Молчание — золото, а голосовое — серебро…": "Silence is golden, a voice message is silver…",
  "Тише едешь — дальше будешь от темы разговора…": "Slow and steady drifts off the subject…",
  "Не откладывай на завтра то, что можно не писать сегодня…":
    "Never put off till tomorrow what you needn't write today…",
  "Всё гениальное просто, а всё простое уже занято…":
    "All genius is simple, and everything simple is already taken…",
  "Дарёному коню в переписку не смотрят…": "Never look a gift horse in the chat history…",
  "Где родился, там и залип…": "Home is where you got stuck scrolling…",
  "У семи нянек дитя без интернета…": "Too many cooks, and nobody fixed the Wi-Fi…",
  "Лучше поздно, чем в полночь голосовым…": "Better late than a voice message at midnight…",
  "Слово не воробей, а уведомление — тем более…": "Words can't be unsaid, and notifications even less…",
  "Утро вечера мудренее, а вечер разговорчивее…": "Mornings are wiser, but evenings are chattier…",

  Логин: "Login",
  "Имя пользователя": "Username",
  "Введите логин": "Enter your login",
  Пароль: "Password",
  "Показать пароль": "Show password",
  "Скрыть пароль": "Hide password",
  "Мне есть 17 лет, я принимаю {terms} и {privacy}.":
    "I'm 17 or older and accept the {terms} and the {privacy}.",
  "политику конфиденциальности": "privacy policy",
  "Нулевая терпимость к недопустимому контенту и оскорблениям: на сообщение или человека можно пожаловаться и заблокировать его, нарушителей удаляем в течение суток.":
    "Zero tolerance for objectionable content and abuse: you can report and block any message or person, and we remove offenders within a day.",
  "Войти в OVK": "Sign in to OVK",
  "Создать аккаунт": "Create account",
  "Нет аккаунта? ": "No account? ",
  Зарегистрируйтесь: "Sign up",
  "Уже есть аккаунт? ": "Already have an account? ",
  Войдите: "Sign in",
  "Браузер не дал запомнить вход: освободите место или разрешите сайту хранить данные":
    "Your browser couldn't remember the sign-in: free up some space or let the site store data",
  "Забыли пароль?": "Forgot your password?",
  "Ого! Заработало": "Whoa! It works",
  "Произошла ошибка": "Something went wrong",

  "Восстановить пароль": "Reset password",
  "Код придёт на почту, привязанную в настройках профиля. Если почты нет — восстановить пароль не получится.":
    "We'll send a code to the email address linked in your profile settings. Without one, the password can't be reset.",
  "Ник или почта": "Nickname or email",
  "Если к аккаунту привязана почта, код уже в пути":
    "If the account has an email address, the code is on its way",
  "Новый пароль": "New password",
  "Сменить пароль": "Change password",
  "Отправить код ещё раз": "Send the code again",
  "Пароль изменён — войдите с новым": "Password changed. Sign in with the new one",
};
