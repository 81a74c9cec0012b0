/** Runs in the page before the client: keeps every track that devices give, to say later which of them still run. */
export function watchDevices(): void {
  const tracks: MediaStreamTrack[] = [];
  const { mediaDevices } = navigator;
  const keep = (track: MediaStreamTrack) => {
    tracks.push(track);
    const clone = track.clone.bind(track);
    track.clone = () => keep(clone());
    return track;
  };
  for (const name of ["getUserMedia", "getDisplayMedia"] as const) {
    const ask = mediaDevices[name].bind(mediaDevices);
    mediaDevices[name] = async (constraints) => {
      const stream = await ask(constraints);
      stream.getTracks().forEach(keep);
      return stream;
    };
  }
  globalThis.openTracks = () => tracks.filter(({ readyState }) => readyState === "live").length;
}

declare global {
  var openTracks: () => number;
}

/** Browsers with a camera, a microphone and a screen that nobody has to allow. */
export const FAKE_DEVICES = [
  "--use-fake-device-for-media-stream",
  "--use-fake-ui-for-media-stream",
  "--autoplay-policy=no-user-gesture-required",
];
