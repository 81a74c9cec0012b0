export { getAudioContext, holdContext } from "./audio";
export { requestWebNotificationPermission, showLocalNotification } from "./notifications";
export { dismissChatNotifications, dismissReadChatNotifications, getPushSecret } from "./phone";
export { syncNotificationSounds } from "./phone-sounds";
export { prepareSounds } from "./preparing";
export { onRovChange, startRov, stopRov } from "./roar";
export { type PlayOptions, playSound } from "./sounds";
