export {
  applyStation,
  joinedStation,
  joinStation,
  leaveJoinedStation,
  setStationEndedHandler,
  useStation,
} from "./session";
