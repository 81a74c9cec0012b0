export { AuthPage } from "./AuthPage";
export { Backdrop } from "./Backdrop";
