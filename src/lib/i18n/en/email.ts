/** The address for recovering a password. */
export default {
  "Адрес почты": "E-mail address",
  "Сменить почту": "Change the address",
  "Отправить код": "Send code",
  "Отправляю…": "Sending…",
  "Код отправлен — проверьте почту": "Code sent. Check your e-mail",
  "Код из письма": "Code from the e-mail",
  "Код из письма на {email}. Действует 15 минут.":
    "Enter the code from the e-mail to {email}. It's valid for 15 minutes.",
  Подтвердить: "Confirm",
  "Проверяю…": "Checking…",
  "Другой адрес": "Another address",
  "Почта привязана": "E-mail linked",
  Почта: "E-mail",
  "Только для восстановления пароля": "For password recovery only",
  "Адрес никому не показывается и для рассылок не используется. Забыли пароль — на экране входа нажмите «Забыли пароль?», код придёт на эту почту.":
    "Nobody sees the address, and we don't send newsletters to it. If you forget your password, tap “Forgot your password?” on the sign-in screen and the code will come to this address.",
  "Привязана и подтверждена.": "Linked and confirmed.",
  Отвязать: "Unlink",
  "Почта отвязана": "E-mail unlinked",
  "Добавьте почту": "Add your e-mail",
  "Если забудете пароль, код для входа придёт на эту почту. Это необязательно — привязать её можно и позже: Профиль → Конфиденциальность → Почта для восстановления.":
    "If you forget your password, we'll send a sign-in code to this address. It's optional, and you can link it later: Profile → Privacy → Recovery e-mail.",
  "Больше не показывать": "Don't show again",
};
