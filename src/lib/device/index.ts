// Placeholder until the device record is built: the door's names and types stand.
import type { DeviceInfo } from "@/lib/api/records";

export const deviceId = (): string => "nostorage-device";
export const deviceName = (): string => "Linux · Chrome";
export const devicePlatform = (): DeviceInfo["platform"] => "web";
export const deviceInfo = (): DeviceInfo => ({
  device_id: deviceId(),
  device_name: deviceName(),
  platform: devicePlatform(),
  app_version: "0",
});
export const canEnableAdult = (): boolean => true;
