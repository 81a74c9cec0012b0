/*
 * Subscribes once at mount to the messaging plugin's tap event; a notification without data
 * reaches openPushTap as an empty object.
 */
import { useEffect } from "react";
import { listenToPhone, phonePlugin } from "@/platform/host";
import { openPushTap, type PushTapData } from "./incoming";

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
