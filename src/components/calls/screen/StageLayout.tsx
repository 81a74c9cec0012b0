/*
 * Shows a group's call as tiles, with a title line above and the control row below. `useTiles`
 * joins four sources into one list: the people, their streams, what the media knows of each peer,
 * and one's own camera. The stage gets that list together with the mode, the volumes and a way to
 * ask for sound levels. The mode can be changed by the keys in the title line or by the stage
 * itself, and both go through `choose`, which also stores it.
 */
import { LayoutGrid, Presentation } from "lucide-react";
import { useState } from "react";
import { CallQualityBars, CallStage, type StageMode, type StageTile } from "@/components/calls/stage";
import { classes, IconButton } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { readStored, writeStored } from "@/platform/storage";
import { currentSession, setCallVolume, useCalls } from "@/stores/calls";
import { useOwnProfile } from "@/stores/profile";
import { MicBanner, SharingBanners } from "./banners";
import { ControlRow } from "./ControlRow";
import { useCallPeople } from "./people";
import { CallStatus, usePhase } from "./phase";
import { TopKeys } from "./TopKeys";

const MODE_KEY = "velk:call-stage-mode";
/**
 * Anything but "speaker" gives the grid, also when nothing has been stored yet.
 */
const storedMode = (): StageMode => (readStored(MODE_KEY) === "speaker" ? "speaker" : "grid");

/** Screens first, then the others, then oneself. */
function useTiles(): StageTile[] {
  const t = useT();
  const { peers, media, streams, screens } = useCalls(({ group }) => group);
  const muted = useCalls((calls) => calls.muted);
  const people = useCallPeople(peers);
  const own = useOwnProfile();
  // Peers may be listed before their profile is known; until then they go by a general name.
  const nameOf = (id: string) => people.find((person) => person.id === id)?.name ?? t("Участник");
  // a phone draws them by itself: there is no stream in the page
  const drawn = peers.filter((id) => media?.native && media.peers[id]?.screen);
  // A shared screen is a tile of its own: when person 7 shares, there are "7#screen" and "7". The
  // suffix keeps the ids apart and matches the one under which `CallScreen` looks up the volume of
  // a screen's sound.
  const shown = [...screens, ...drawn.map((peerId) => ({ peerId, stream: null }))].map(
    ({ peerId, stream }): StageTile => ({
      id: `${peerId}#screen`,
      name: t("{name} · экран", { name: nameOf(peerId) }),
      avatarUrl: people.find(({ id }) => id === peerId)?.avatarUrl,
      stream,
      video: true,
      screen: true,
    }),
  );
  // Built from the people, not from the streams, so someone who hasn't sent anything yet has a
  // tile too.
  const others = people.map(({ id, name, avatarUrl }): StageTile => {
    const stream = streams.find(({ peerId }) => peerId === id)?.stream;
    const known = media?.peers[id];
    // A tile counts as connecting only while the peer is neither marked connected nor has a
    // stream; either one is enough to end it. A peer that the media doesn't know yet has its video
    // off.
    return {
      id,
      name,
      avatarUrl,
      stream,
      video: known?.video ?? false,
      muted: known?.muted,
      connecting: !known?.connected && !stream,
    };
  });
  // Works before the profile and the media are there: the id is then "me", the video off and the
  // picture mirrored as for a front camera. A missing microphone shows as muted.
  const self: StageTile = {
    id: own?.id ?? "me",
    name: own?.username ?? t("Вы"),
    avatarUrl: own?.avatar_url,
    self: true,
    stream: media?.localVideo,
    video: media?.localOn ?? false,
    mirrored: media?.front ?? true,
    muted: muted || media?.micMissing,
  };
  return [...shown, ...others, self];
}

const SILENCE = { peers: {}, local: 0 };
/**
 * Stands outside the component, so the stage gets the same function at each render. Without a
 * session, or without levels from it, the answer is silence and not undefined.
 */
const getLevels = async () => (await currentSession()?.group.getAudioLevels()) ?? SILENCE;

/** A group's call, from its beginning on. */
export function StageLayout({ title, onAdd }: { title: string; onAdd: () => void }) {
  const t = useT();
  const tiles = useTiles();
  const { state } = usePhase();
  // The comparison turns missing media into false, so the stage gets a plain boolean.
  const isNative = useCalls(({ group }) => group.media?.native === true);
  const volumes = useCalls((calls) => calls.volumes);
  const quality = useCalls((calls) => calls.quality);
  // Passed as a function, so storage is read at the first render only.
  const [mode, setMode] = useState(storedMode);
  // The state changes the view at once; the stored copy serves the next time this layout is
  // mounted.
  const choose = (next: StageMode) => {
    setMode(next);
    writeStored(MODE_KEY, next, "device");
  };
  // `own` is the mode that this key stands for. `aria-pressed` tells screen readers what the
  // background shows to the eye.
  const modeKey = (own: StageMode, label: string, Icon: typeof LayoutGrid) => (
    <IconButton
      label={t(label)}
      aria-pressed={mode === own}
      onClick={() => choose(own)}
      className={classes("size-8 wide:size-9", mode === own && "bg-ink/12")}
    >
      <Icon size={18} />
    </IconButton>
  );
  // The tiles take what height is left: `min-h-0` lets their box shrink below its content, or the
  // footer with its keys could be pushed out of the window. The two mode keys appear from two
  // tiles on, since a single tile leaves nothing to choose.
  return (
    <div className="flex size-full flex-col gap-2">
      <TopKeys>
        <div className="flex items-center gap-1 wide:gap-2">
          <div className="min-w-0 flex-1">
            <h2 className="truncate text-row font-semibold">{title}</h2>
            <div className="flex items-center gap-1.5 text-small" aria-live="polite">
              <span className="min-w-0 opacity-80">
                <CallStatus />
              </span>
              {state === "active" && quality && <CallQualityBars quality={quality} align="start" />}
            </div>
          </div>
          {tiles.length > 1 && (
            <fieldset aria-label={t("Вид")} className="flex rounded-pill bg-ink/6 p-0.5">
              {modeKey("grid", "Сетка", LayoutGrid)}
              {modeKey("speaker", "Говорящий", Presentation)}
            </fieldset>
          )}
        </div>
      </TopKeys>
      <div className="flex flex-col items-center gap-2 px-4 empty:hidden">
        <SharingBanners />
        <MicBanner />
      </div>
      <div className="flex min-h-0 flex-1 px-3">
        <CallStage
          tiles={tiles}
          native={isNative}
          mode={mode}
          onModeChange={choose}
          getLevels={getLevels}
          volumes={volumes}
          onVolume={setCallVolume}
        />
      </div>
      <footer className="px-4 pt-1 pb-[calc(var(--sab)+16px)]">
        <ControlRow onAdd={onAdd} />
      </footer>
    </div>
  );
}
