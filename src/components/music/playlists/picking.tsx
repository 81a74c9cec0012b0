import { lazySheet } from "@/platform/lazy";
import { createStore, useStore } from "@/platform/store";
import type { PlaylistPickItem } from "@/stores/music";

const Picker = lazySheet<{ tracks: readonly PlaylistPickItem[]; onClose: () => void }>(
  () => import("./PlaylistPicker"),
);

interface PlaylistPickerSheetProps {
  /** null or empty: no sheet is shown. */
  tracks: readonly PlaylistPickItem[] | null;
  onClose: () => void;
}

/** Asks which playlist the tracks go to, and puts them there. */
function PlaylistPickerSheet({ tracks, onClose }: PlaylistPickerSheetProps) {
  if (!tracks?.length) return null;
  // keyed by the tracks, so that other ones begin with all selected
  return <Picker key={tracks.map(({ key }) => key).join(" ")} tracks={tracks} onClose={onClose} />;
}

const picked = createStore<readonly PlaylistPickItem[] | null>(null);

/** Opens the sheet from anywhere; it stays when a menu closes, or when the player moves on. */
export const openPlaylistPicker = (tracks: readonly PlaylistPickItem[]): void => picked.set(tracks);

/** Stands beside the screens for the whole session. */
export function PlaylistPickerHost() {
  const tracks = useStore(picked);
  // closes only its own tracks' sheet: adding may end after another one was opened
  const close = () => picked.set((held) => (held === tracks ? null : held));
  return <PlaylistPickerSheet tracks={tracks} onClose={close} />;
}
