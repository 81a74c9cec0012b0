import { useEffect } from "react";
import { phonePlugin } from "@/platform/host";
import { openPushTap, type PushTapData } from "./incoming";
import { listenToPhone } from "./listenToPhone";

/** Follows taps on push notifications of the phone. */
export function PushTapRouter() {
  useEffect(
    () =>
      listenToPhone(
        phonePlugin("FirebaseMessaging")?.addListener("notificationActionPerformed", ({ notification }) =>
          openPushTap((notification?.data ?? {}) as PushTapData),
        ),
      ),
    [],
  );
  return null;
}
