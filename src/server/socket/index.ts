export { isAppFocused, isPageSeen, onAppFocusChange } from "./focus";
export { ReconnectingSocket, type SocketMessage, type SocketOptions } from "./reconnecting";
export {
  connectUserSocket,
  disconnectUserSocket,
  getUserSocket,
  sendViewing,
  subscribeSocket,
  type UserSocket,
  watchUserSocket,
} from "./user-socket";
