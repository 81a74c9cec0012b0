/** What everybody hears at the same time. */
export { AirLink } from "./AirLink";
export { StationView } from "./StationView";
