export {
  autotuneOutput,
  autotuneSupported,
  feedAutotune,
  isAutotuneOn,
  onAutotuneChange,
  setAutotune,
  stopAutotune,
} from "./graph";
