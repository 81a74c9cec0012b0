/**
 * Runs in the page before the client, and makes it believe that it lives in a phone app: the plugin that carries calls
 * there is played by the page's own connections.
 */
export function playPhoneHost(): void {
  // Sets keep a listener that is added twice to the same event from hearing it twice.
  const listeners = new Map<string, Set<(heard: unknown) => void>>();
  const tell = (event: string, heard: unknown) => {
    for (const listener of listeners.get(event) ?? []) listener(heard);
  };
  const peers = new Map<string, RTCPeerConnection>();
  // The state of the call, shared by all that follows: start fills the servers and the voice,
  // setVideo changes the camera, and addPeer reads what is there at that moment.
  let [iceServers, voice, camera]: [RTCIceServer[], MediaStream | null, MediaStream | null] = [
    [],
    null,
    null,
  ];
  const cameraTrack = () => camera?.getVideoTracks()[0] ?? null;
  // The kind is read from the receiver, whose track is there from the start, while a sender
  // without a camera has none. The order is that of creation: the camera's film first, then the
  // screen's.
  const filmsOf = (peer: RTCPeerConnection) =>
    peer.getTransceivers().filter(({ receiver }) => receiver.track.kind === "video");
  // Only the first film of each peer carries the camera. replaceTrack swaps it without a new
  // offer, and null simply stops the sending.
  const showCamera = () =>
    Promise.all([...peers.values()].map((peer) => filmsOf(peer)[0]?.sender.replaceTrack(cameraTrack())));
  const stop = (stream: MediaStream | null) => stream?.getTracks().forEach((track) => void track.stop());

  function addPeer(peerId: string): RTCPeerConnection {
    const peer = new RTCPeerConnection({ iceServers });
    peers.set(peerId, peer);
    for (const track of voice?.getTracks() ?? []) peer.addTrack(track, voice!);
    peer.onicecandidate = ({ candidate }) => {
      // A null candidate marks the end of the gathering and is nothing to pass on.
      if (candidate) tell("iceCandidate", { peerId, ...candidate.toJSON() });
    };
    peer.onconnectionstatechange = () => tell("peerState", { peerId, state: peer.connectionState });
    return peer;
  }
  async function describe(peerId: string): Promise<void> {
    // Called without an argument, this makes an offer or an answer, whichever the connection's
    // state asks for. That is why createOffer and the reply to an offer can share the method.
    await peers.get(peerId)!.setLocalDescription();
    const { type, sdp } = peers.get(peerId)!.localDescription!;
    tell("sdp", { peerId, type, sdp });
  }

  const NativeCall = {
    addListener: async (event: string, listener: (heard: unknown) => void) => {
      listeners.set(event, (listeners.get(event) ?? new Set()).add(listener));
      return { remove: () => listeners.get(event)?.delete(listener) };
    },
    async start(options: { iceServers: RTCIceServer[] }) {
      ({ iceServers } = options);
      voice = await navigator.mediaDevices.getUserMedia({ audio: true });
    },
    async end() {
      for (const stream of [voice, camera]) stop(stream);
      [voice, camera] = [null, null];
    },
    getFeatures: async () => ({ screen: true, screenAudio: true }),
    async createPeer({
      peerId,
      screen,
      screenAudio,
    }: {
      peerId: string;
      screen: boolean;
      screenAudio: boolean;
    }) {
      const peer = addPeer(peerId);
      // With no camera on, the bare kind still reserves the film's place, so that a camera turned
      // on later fits in without another offer.
      peer.addTransceiver(cameraTrack() ?? "video", { direction: "sendrecv" });
      if (screen) peer.addTransceiver("video", { direction: "sendrecv" });
      if (screenAudio) peer.addTransceiver("audio", { direction: "sendrecv" });
    },
    createOffer: ({ peerId }: { peerId: string }) => describe(peerId),
    async setRemoteDescription({ peerId, ...description }: { peerId: string } & RTCSessionDescriptionInit) {
      // On the answering side the offer itself may be the first sign of a peer. No films are added
      // for it here, since the offer brings its own.
      const peer = peers.get(peerId) ?? addPeer(peerId);
      await peer.setRemoteDescription(description);
      if (description.type !== "offer") return;
      // Transceivers born of a remote offer only receive. They must be opened both ways before the
      // answer is made, or it would refuse to send a camera.
      for (const film of filmsOf(peer)) film.direction = "sendrecv";
      await showCamera();
      await describe(peerId);
    },
    // The peer has to be known by now, through createPeer or an offer.
    addCandidate: ({ peerId, ...candidate }: { peerId: string } & RTCIceCandidateInit) =>
      peers.get(peerId)!.addIceCandidate(candidate),
    async closePeer({ peerId }: { peerId: string }) {
      peers.get(peerId)?.close();
      peers.delete(peerId);
    },
    async setMuted({ muted }: { muted: boolean }) {
      // A disabled track goes on as silence, so muting needs neither a new microphone request nor
      // a new offer.
      for (const track of voice?.getTracks() ?? []) track.enabled = !muted;
    },
    setPeerVolume: async () => {},
    getAudioLevels: async () => ({ peers: {}, local: 0 }),
    async setVideo({ on }: { on: boolean }) {
      // The old camera is stopped before another is asked for; when turning off, showCamera then
      // passes null to every peer.
      stop(camera);
      camera = on ? await navigator.mediaDevices.getUserMedia({ video: true }) : null;
      await showCamera();
      return { on, front: true, canFlip: false };
    },
    async setVideoLayout(films: unknown) {
      globalThis.drawnFilms = films as typeof drawnFilms;
    },
  };
  // Capacitor looks for this global as it sets itself up, and takes the platform's name and the
  // plugins from it.
  Object.assign(globalThis, { CapacitorCustomPlatform: { name: "android", plugins: { NativeCall } } });
}

declare global {
  /** Where the phone was last told to draw films. */
  var drawnFilms: { remotes: Array<{ peerId: string; w: number; h: number }>; local: object | null };
}
