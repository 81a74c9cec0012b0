import { useEffect, useMemo, useState } from "react";
import { useStore } from "@/platform/store";
import { Recorder, type RecorderState } from "./Recorder";

type RecorderControls = RecorderState & Pick<Recorder, "start" | "stop" | "switchCamera">;

/** A recorder of the screen's own; what it is doing when the screen goes is dropped. */
export function useRecorder(): RecorderControls {
  const [recorder] = useState(() => new Recorder());
  useEffect(() => recorder.release, [recorder]);
  const state = useStore(recorder.state);
  return useMemo(() => {
    const { start, stop, switchCamera } = recorder;
    return { ...state, start, stop, switchCamera };
  }, [recorder, state]);
}
