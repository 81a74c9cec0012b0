/** Names that only screen readers read out. */
export default {
  "Уведомления приложения": "App notifications",
};
