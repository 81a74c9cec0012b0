import { useEffect } from "react";
import { ScreenPicker } from "@/components/calls/picker";
import { CallScreen } from "@/components/calls/screen";
import { runCalls } from "@/stores/calls";

/** All that calls need, in one piece: a ring can't wait for a download. */
export default function Host() {
  useEffect(runCalls, []);
  return (
    <>
      <CallScreen />
      <ScreenPicker />
    </>
  );
}
