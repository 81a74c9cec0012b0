import { useEffect } from "react";
import { ScreenPicker } from "@/components/calls/picker";
import { CallScreen } from "@/components/calls/screen";
import { runCalls } from "@/stores/calls";

/** Everything that calls need in one part: a ring can't wait for further downloads. */
export default function Host() {
  useEffect(runCalls, []);
  return (
    <>
      <CallScreen />
      <ScreenPicker />
    </>
  );
}
