export { CallQualityMeter } from "./CallQualityMeter";
export { callDiagnostics, hasTurn, type IceServer, type IceSource } from "./diagnostics";
export { type CallQuality, estimateMos, mosLevel, rttQuality } from "./mos";
