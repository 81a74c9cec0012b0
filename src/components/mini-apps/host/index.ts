export { MiniAppHost } from "./MiniAppHost";
