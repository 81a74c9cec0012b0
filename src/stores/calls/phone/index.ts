export { nativeCallBridge } from "./bridge";
export { type NativeCallMedia, NativeCallService } from "./NativeCallService";
export { NativeGroupCall, type NativeGroupCallMedia } from "./NativeGroupCall";
export { voipBridge } from "./voip";
