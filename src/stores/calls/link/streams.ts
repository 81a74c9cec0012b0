/** A new stream in which these tracks take the place of those of their kinds. */
export function withTracks(stream: MediaStream | null, tracks: readonly MediaStreamTrack[]): MediaStream {
  const kinds = new Set(tracks.map(({ kind }) => kind));
  const kept = stream?.getTracks().filter(({ kind }) => !kinds.has(kind)) ?? [];
  return new MediaStream([...kept, ...tracks]);
}
