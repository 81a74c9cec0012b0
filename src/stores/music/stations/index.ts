export {
  applyStation,
  joinedStation,
  joinStation,
  leaveJoinedStation,
  type StationSession,
  setStationEndedHandler,
  useStation,
} from "./session";
