import { useEffect, useEffectEvent, useRef, useState } from "react";
import { Navigate, useLocation, useNavigate } from "react-router";
import { PublicPlaylistView } from "@/components/music/others-playlists";
import { forgetChatTargets, OwnPlaylistPage } from "@/components/music/own-playlist";
import { StationView } from "@/components/music/stations";
import { AppNav } from "@/components/shell/nav";
import { after } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { translate } from "@/platform/i18n";
import { newUuid } from "@/platform/ids";
import { signInPath } from "@/platform/links";
import { toast, toastFailure } from "@/platform/toast";
import { api, hasAccessToken } from "@/server/api";
import type { Playlist, Station } from "@/server/api/records";
import { isRefusal } from "@/server/http";
import {
  joinedStation,
  joinStation,
  openMusicLists,
  refreshPlaylists,
  refreshPublicPlaylists,
  refreshStations,
  setStationEndedHandler,
} from "@/stores/music";
import { Lists } from "./Lists";

/** Small files follow each other quickly: one refresh does for several. */
const REFRESH_AFTER_MS = 1000;

/** Refreshes the playlists after uploads, which change their number of tracks. */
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

function tellStationsEnd(): () => void {
  setStationEndedHandler((text) => {
    toast(text);
    void refreshStations();
  });
  return () => setStationEndedHandler(null);
}

export default function MusicRoute() {
  // without a session the lists would be empty, as if the user's music were gone
  return hasAccessToken() ? <Music /> : <Navigate to={signInPath("/music")} replace />;
}

/** The user's music, what their contacts let them hear, and what is on air. */
function Music() {
  useEffect(openMusicLists, []);
  useEffect(countUploads, []);
  useEffect(() => forgetChatTargets, []);
  useEffect(tellStationsEnd, []);
  return (
    <div className="relative flex h-full">
      <AppNav />
      <div className="min-w-0 flex-1">
        <View />
      </div>
    </div>
  );
}

/** A station that a link or a card names opens with the page. */
function useNamedStation(onStation: (station: Station) => void): () => void {
  const navigate = useNavigate();
  const { state } = useLocation();
  const id: unknown = state?.stationId;
  const open = useEffectEvent(onStation);
  useEffect(() => {
    if (typeof id !== "string") return;
    let isHere = true;
    api.getStation(id).then(
      (payload) => {
        if (!isHere) return;
        // before the view opens, which would ask the server to join a second time
        void joinStation(payload.station.id, payload);
        open(payload.station);
      },
      (error) => {
        if (!isHere) return;
        if (isRefusal(error)) toast(translate("Эфир закончен"));
        else toastFailure(error, "Не получилось");
      },
    );
    return () => {
      isHere = false;
    };
  }, [id]);
  // takes the station out of the address: a reload would open it again
  return () => {
    if (id) navigate("/music", { replace: true });
  };
}

/** What is open over the lists; closing it shows what was below. */
function View() {
  const [station, setStation] = useState<Station | null>(null);
  const [shown, setShown] = useState<Playlist | null>(null);
  const [own, openPlaylist] = useState<Playlist | null>(null);
  const listPlace = useRef(0);
  const [visit] = useState(newUuid);
  const forgetNamed = useNamedStation(setStation);
  const openLive = () => {
    const { data } = joinedStation();
    if (data) setStation(data.station);
  };
  if (station) {
    const close = () => {
      setStation(null);
      forgetNamed();
      void refreshStations();
    };
    return <StationView key={station.id} station={station} onBack={close} />;
  }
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
          openPlaylist(copy);
        }}
        onLive={openLive}
      />
    );
  }
  if (own) {
    const close = () => {
      openPlaylist(null);
      void refreshPlaylists();
    };
    return (
      <OwnPlaylistPage
        key={own.id}
        playlist={own}
        onBack={close}
        onStation={(running) => {
          close();
          setStation(running);
        }}
        onLive={openLive}
      />
    );
  }
  return (
    <Lists
      onPlaylist={openPlaylist}
      onPublicPlaylist={setShown}
      onStation={setStation}
      onLive={openLive}
      place={listPlace}
      visit={visit}
    />
  );
}
