/*
 * Gathers everybody in the running call, with the tracks they give, into one list of a single
 * shape. The call's state gives the others and one's own camera; the engine gives one's own voice
 * and screen. `callSources` decides once whether it is a group's call and takes media, engine and
 * the others from that same side. Without a call that is up, the list is empty.
 */
import { translate } from "@/platform/i18n";
import { ownProfile } from "@/stores/profile";
import { autotuneOutput } from "../autotune";
import { findCallPerson } from "../people";
import { type CallsState, isCallUp, isGroupCall } from "../session/state";
import type { ObsSource } from "./sending";

/** What an engine gives of one's own side. */
export interface OwnStreams {
  getLocalStream(): MediaStream | null;
  getScreenStream(): MediaStream | null;
}

const voiceOf = (stream?: MediaStream | null) => stream?.getAudioTracks()[0] ?? null;
const filmOf = (stream?: MediaStream | null) => stream?.getVideoTracks()[0] ?? null;

function peerSource({ peer, remoteStream, media }: CallsState["pair"]): ObsSource[] {
  if (!peer) return [];
  return [
    {
      ...peer,
      track: voiceOf(remoteStream),
      video: filmOf(remoteStream),
      videoOn: media?.remoteVideo ?? false,
      screen: filmOf(media?.remoteScreen),
      screenAudio: voiceOf(media?.remoteScreenAudio),
    },
  ];
}

const groupSources = ({ peers, streams, screens, media }: CallsState["group"]): ObsSource[] =>
  peers.map((id) => {
    const stream = streams.find(({ peerId }) => peerId === id)?.stream;
    // A stream in `screens` counts only while the peer's media says that a screen is shared;
    // otherwise both its picture and its sound are left out.
    const shown = media?.peers[id]?.screen ? screens.find(({ peerId }) => peerId === id)?.stream : null;
    return {
      ...(findCallPerson(id) ?? { id, name: "…" }),
      track: voiceOf(stream),
      video: filmOf(stream),
      videoOn: media?.peers[id]?.video ?? false,
      screen: filmOf(shown),
      screenAudio: voiceOf(shown),
    };
  });

/** Everybody in the call with what they give, the others first. */
export function callSources(state: CallsState, engines: Record<"pair" | "group", OwnStreams>): ObsSource[] {
  if (!isCallUp(state)) return [];
  const isGroup = isGroupCall(state);
  const media = isGroup ? state.group.media : state.pair.media;
  const engine = isGroup ? engines.group : engines.pair;
  const own = ownProfile.get();
  const voice = voiceOf(engine.getLocalStream());
  const screen = engine.getScreenStream();
  // The voice goes through `autotuneOutput`, as in `OwnMedia.addVoiceTo`, so that a page gets it
  // as the call does. Without a local stream the track stays null.
  const self: ObsSource = {
    id: own?.id ?? "me",
    name: own?.username ?? translate("Вы"),
    avatarUrl: own?.avatar_url,
    self: true,
    track: voice && autotuneOutput(voice),
    video: filmOf(media?.localVideo),
    videoOn: media?.localOn ?? false,
    screen: filmOf(screen),
    screenAudio: voiceOf(screen),
  };
  return [...(isGroup ? groupSources(state.group) : peerSource(state.pair)), self];
}
