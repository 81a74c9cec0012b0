export { ScreenPicker } from "./ScreenPicker";
