export { appLog, appLogCount, formatAppLog } from "./appLog";
export { busyWhile, isBusy, markBusy, runBusy } from "./busy";
export { describeLogValue, redactLogText } from "./describe";
export { installAppLogHooks } from "./hooks";
export { setKeepAwake } from "./keepAwake";
