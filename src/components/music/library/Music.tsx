import { useEffect, useState } from "react";
import { PublicPlaylistView } from "@/components/music/others-playlists";
import { forgetChatsToSend, OwnPlaylistPage } from "@/components/music/own-playlist";
import { AppNav } from "@/components/shell/nav";
import { after } from "@/platform/cleanup";
import { on } from "@/platform/events";
import type { Playlist } from "@/server/api/records";
import { openMusicLists, refreshPlaylists, refreshPublicPlaylists } from "@/stores/music";
import { Lists } from "./Lists";

/** Small files follow each other quickly: one refresh does for several. */
const REFRESH_AFTER_MS = 1000;

/** How many tracks each playlist has changes with every upload. */
function countUploads(): () => void {
  let stop: (() => void) | null = null;
  const unlisten = on("velk:track-uploaded", () => {
    stop ??= after(REFRESH_AFTER_MS, () => {
      stop = null;
      void refreshPlaylists();
    });
  });
  return () => {
    unlisten();
    stop?.();
  };
}

/** The user's music, what their contacts let them hear, and what is on air. */
export default function Music() {
  useEffect(openMusicLists, []);
  useEffect(countUploads, []);
  useEffect(() => forgetChatsToSend, []);
  return (
    <div className="relative flex h-full">
      <AppNav />
      <div className="min-w-0 flex-1">
        <View />
      </div>
    </div>
  );
}

/** What is open over the lists; closing it shows what was below. */
function View() {
  const [shown, setShown] = useState<Playlist | null>(null);
  const [own, setOwn] = useState<Playlist | null>(null);
  if (shown) {
    const close = () => setShown(null);
    return (
      <PublicPlaylistView
        key={shown.id}
        item={shown}
        onBack={() => {
          close();
          void refreshPublicPlaylists();
        }}
        onSaved={(copy) => {
          close();
          void refreshPlaylists();
          setOwn(copy);
        }}
      />
    );
  }
  if (own) {
    const close = () => {
      setOwn(null);
      void refreshPlaylists();
    };
    return <OwnPlaylistPage key={own.id} playlist={own} onBack={close} />;
  }
  return <Lists onPlaylist={setOwn} onPublicPlaylist={setShown} />;
}
