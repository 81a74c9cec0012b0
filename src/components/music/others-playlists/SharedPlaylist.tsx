/*
 * Shows the playlist behind a link to anyone signed in. The route takes the token from the address
 * and sends a visitor without an access token to sign in, passing the current path along. The
 * inner component asks the server by token, and once there is a reply, Loaded draws the owner, the
 * save button and the tracks. Going back and saving a copy both lead to /music.
 */
import { useMemo } from "react";
import { Navigate, useLocation, useNavigate, useParams } from "react-router";
import { BackButton, SettingsPage } from "@/components/kit";
import { PlaylistCover, PlaylistStats } from "@/components/music/playlists";
import { useT } from "@/platform/i18n";
import { signInPath } from "@/platform/links";
import { api, hasAccessToken, useAsked } from "@/server/api";
import type { SharedPlaylistReply } from "@/server/api/records";
import { isOwnName, playlistDisplayName } from "@/stores/music";
import { LoadingNote, MissingPlaylist, OwnerLine, SaveButton, TracksOfOther } from "./parts";

/** A playlist for everybody who has its link. */
export default function SharedPlaylistRoute() {
  const { token = "" } = useParams();
  const { pathname } = useLocation();
  // without signing in the server would refuse, and a good link look dead
  if (!hasAccessToken()) return <Navigate to={signInPath(pathname)} replace />;
  // The key makes another link start afresh, with no state left over from the playlist before.
  return <SharedPlaylist key={token} token={token} />;
}

function SharedPlaylist({ token }: { token: string }) {
  const t = useT();
  const navigate = useNavigate();
  const [asked] = useAsked(token, () => api.getSharedPlaylist(token));
  // Serves as onSaved, too: the copy that SaveButton passes is ignored, and the user lands on the
  // music page instead of in the copy.
  const toMusic = () => navigate("/music");
  const loaded = asked.state === "ready" ? asked.value : null;
  return (
    <SettingsPage
      title={loaded ? playlistDisplayName(loaded.playlist) : t("Плейлист")}
      left={<BackButton label={t("К музыке")} onBack={toMusic} />}
      className="gap-4"
    >
      {asked.state === "loading" && <LoadingNote />}
      {asked.state === "missing" && <MissingPlaylist reason={t("Ссылка отозвана или неверна.")} />}
      {loaded && <Loaded reply={loaded} token={token} onSaved={toMusic} />}
    </SettingsPage>
  );
}

interface LoadedProps {
  reply: SharedPlaylistReply;
  token: string;
  onSaved: () => void;
}

/**
 * Apart from its parent because its hooks need the reply, and hooks can't be called on a
 * condition.
 */
function Loaded({ reply: { playlist, owner, tracks }, token, onSaved }: LoadedProps) {
  const t = useT();
  // Owners can open their own links; the player and the statistics are then told that the playlist
  // is their own.
  const isMine = isOwnName(owner);
  // The token travels with the source, so that the player's side knows by which link the tracks
  // were reached. The object stays the same until one of the listed values changes.
  const heard = useMemo(
    () => ({ tracks, source: { playlistId: playlist.id, token }, isMine }),
    [tracks, playlist.id, token, isMine],
  );
  return (
    <>
      {playlist.cover_url && (
        <PlaylistCover
          url={playlist.cover_url}
          isDefault={playlist.is_default}
          className="mx-auto aspect-square w-44 max-w-full rounded-card text-primary"
        />
      )}
      <div className="flex items-center gap-3">
        <OwnerLine name={owner} tracks={tracks} />
        <PlaylistStats {...playlist} token={token} own={isMine} />
      </div>
      <SaveButton label={t("Сохранить себе")} save={() => api.savePlaylistCopy(token)} onSaved={onSaved} />
      <TracksOfOther playlist={playlist} heard={heard} />
    </>
  );
}
