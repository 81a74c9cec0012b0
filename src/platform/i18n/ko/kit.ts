/** Names that only screen readers read out. */
export default {
  "Уведомления приложения": "앱 알림",
};
