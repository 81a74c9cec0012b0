export { type LivePage, routeSocketEvents } from "./router";
