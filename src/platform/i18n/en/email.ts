/** The address for recovering a password. */
export default {
  "Адрес почты": "Email address",
  "Сменить почту": "Change the address",
  "Отправить код": "Send code",
  "Отправляю…": "Sending…",
  "Код отправлен — проверьте почту": "Code sent. Check your email",
  "Код из письма": "Code from the email",
  "Код из письма на {email}. Действует 15 минут.":
    "Enter the code from the email to {email}. It's valid for 15 minutes.",
  Подтвердить: "Confirm",
  "Проверяю…": "Checking…",
  "Другой адрес": "Use another address",
  "Почта привязана": "Email linked",
  Почта: "Email",
  "Только для восстановления пароля": "For password recovery only",
  "Адрес никому не показывается и для рассылок не используется. Забыли пароль — на экране входа нажмите «Забыли пароль?», код придёт на эту почту.":
    "Nobody sees the address, and we don't send newsletters to it. If you forget your password, tap “Forgot your password?” on the sign-in screen and the code will come to this address.",
  "Привязана и подтверждена.": "Linked and confirmed.",
  Отвязать: "Unlink",
  "Почта отвязана": "Email unlinked",
  "Добавьте почту": "Add your email",
  "Если забудете пароль, код для входа придёт на эту почту. Это необязательно — привязать её можно и позже: Профиль → Конфиденциальность → Почта для восстановления.":
    "If you forget your password, we'll send a code to this address. It's optional, and you can link it later: Profile\u00a0→ Privacy\u00a0→ Recovery email.",
  "Больше не показывать": "Don't show again",
};
