/*
 * Subscribes once at mount to the push plugin's tap event and passes the notification's data on to
 * openPushTap, even when there is none.
 */
import { useEffect } from "react";
import { phonePlugin } from "@/lib/host";
import { openPushTap } from "./incoming";
import { listenToPhone } from "./listenToPhone";

/** Follows taps on push notifications of the phone. */
export function PushTapRouter() {
  useEffect(
    () =>
      listenToPhone(
        phonePlugin("PushNotifications")?.addListener("pushNotificationActionPerformed", ({ notification }) =>
          openPushTap(notification?.data),
        ),
      ),
    [],
  );
  return null;
}
