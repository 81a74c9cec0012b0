/*
 * Lays out a call of two people, and any call that still rings, groups included. From the pair's
 * state `filmsOf` gives one main film and some previews: the main one fills the room behind
 * everything, and without it a face stands in the middle. Keys on top, text in a scrolling middle
 * and a footer lie above the film in white. The footer holds the answer keys while the call rings
 * and the control row after that, so the phase alone switches between them.
 */
import { MicOff, Users } from "lucide-react";
import { type ReactNode, useState } from "react";
import { CallQualityBars, VolumeKey, VolumeSlider } from "@/components/calls/stage";
import { Avatar, classes } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { acceptCall, type CallPerson, rejectCall, setCallVolume, useCalls } from "@/stores/calls";
import { useSoftStyle } from "@/stores/theme";
import { MicBanner, SharingBanners } from "./banners";
import { ControlRow, HandsetKey } from "./ControlRow";
import { FilmView } from "./FilmView";
import { type Films, filmsOf } from "./films";
import { CallStatus, usePhase } from "./phase";
import { TopKeys } from "./TopKeys";

/** Someone's picture, or the sign of a group. */
export function CallFace({ person, className }: { person: CallPerson | null; className: string }) {
  // Null stands for a group, or for a call whose other person isn't known yet.
  if (person) {
    return (
      <Avatar id={person.id} avatarUrl={person.avatarUrl} className={classes("rounded-pill", className)} />
    );
  }
  return (
    <span className={classes("grid place-items-center rounded-pill bg-surface-4", className)}>
      <Users aria-hidden className="size-2/5" />
    </span>
  );
}

function ParticipantRow({ person, isThere }: { person: CallPerson; isThere: boolean }) {
  const t = useT();
  // The entry is keyed by the person's id, the same one under which the voice is played in
  // `CallScreen`. No entry means full volume, 1.
  const volume = useCalls(({ volumes }) => volumes[person.id] ?? 1);
  const setVolume = (next: number) => setCallVolume(person.id, next);
  // Waiting for the person goes before the volume. A volume of 0.456 reads as 46%, and only
  // exactly 0 reads as switched off: 0.004 would still show 0%.
  const caption = () => {
    if (!isThere) return t("звоним…");
    return volume === 0 ? t("выключен") : t("громкость {percent}%", { percent: Math.round(volume * 100) });
  };
  return (
    <li className="flex w-full items-center gap-2.5 rounded-card bg-ink/5 px-3 py-2 text-left">
      <Avatar id={person.id} avatarUrl={person.avatarUrl} className="size-9 rounded-pill" />
      {/* large text leaves the slider a way to go */}
      <span className="w-[min(8rem,100%-41*var(--spacing))] min-w-0 shrink-0">
        <span className="block truncate text-row font-semibold">{person.name}</span>
        <span className="block truncate text-small opacity-75">{caption()}</span>
      </span>
      <VolumeKey name={person.name} volume={volume} onVolume={setVolume} />
      <VolumeSlider name={person.name} volume={volume} onVolume={setVolume} />
    </li>
  );
}

/** Smaller in low windows, where the name must still be seen. */
const FACE = "size-[clamp(72px,20dvh,160px)]";

/** White on dark for buttons and pills over a film, in any theme. The settings above it keep the theme's colours. */
const ON_FILM = "[--background:0_0%_0%] [--foreground:0_0%_100%] [--ink:0_0%_100%]";

/** The own camera, and the other person's while their screen fills the room. */
const Previews = ({ films }: { films: Films["previews"] }) => (
  <div className="absolute top-[calc(var(--sat)+64px)] right-3 z-10 flex flex-col gap-2">
    {films.map((film, at) => (
      <div
        key={at}
        className="h-40 w-28 overflow-hidden rounded-[12px] shadow-lg ring-1 ring-white/15 wide:h-56 wide:w-40"
      >
        <FilmView film={film} />
      </div>
    ))}
  </div>
);

function RingKeys({ isSoft }: { isSoft: boolean }) {
  // asking for the microphone may take a while: the buttons are disabled until then
  const [isTaking, setTaking] = useState(false);
  // Only the accept key is blocked while the answer is pending; one can still decline. `finally`
  // frees the key after a failure too, so one can try again.
  const take = () => {
    setTaking(true);
    void acceptCall().finally(() => setTaking(false));
  };
  return (
    <div className="flex justify-center gap-8 [--key:4.25rem]">
      <HandsetKey does="decline" isSoft={isSoft} isCaptioned onClick={rejectCall} />
      <HandsetKey does="accept" isSoft={isSoft} isCaptioned disabled={isTaking} onClick={take} />
    </div>
  );
}

interface SingleLayoutProps {
  /**
   * Null in a group, where the title and the sign of a group stand for everyone.
   */
  person: CallPerson | null;
  title: string;
  onAdd: () => void;
}

/** A call of two, and every call that rings. */
export function SingleLayout({ person, title, onAdd }: SingleLayoutProps) {
  const t = useT();
  const { isGroup, state } = usePhase();
  // Reads the pair even when a group rings, so both uses below check `isGroup`: the main film is
  // dropped and the previews aren't drawn. Otherwise pictures of a call of two could show behind a
  // group's ring.
  const films = filmsOf(useCalls(({ pair }) => pair));
  const peerNoMic = useCalls(({ pair }) => pair.media?.peerNoMic);
  // A stream from the other side already proves that they are there, so their row stops saying
  // "звоним…" while the call is still connecting.
  const hasVoice = useCalls(({ pair }) => pair.remoteStream !== null);
  const quality = useCalls((calls) => calls.quality);
  const film = isGroup ? null : films.main;
  // The hook stands first on purpose: after `!film &&` it would be skipped whenever a film is
  // shown, and React would lose the order of hooks. Over a film the soft look is off, and the keys
  // use plain icons.
  const isSoft = useSoftStyle() && !film;
  const isRinging = state === "incoming";
  // Includes connecting, so the volume can be set before the call is active.
  const isTalking = state === "active" || state === "connecting";
  const line = (icon: ReactNode, text: string) => (
    <p className="flex items-center gap-1.5 text-small">
      {icon}
      {text}
    </p>
  );
  // The order of layers matters. The film lies at the bottom under a gradient that darkens its
  // upper and lower edge for the white text; previews and footer lie above it, and the top keys
  // above those. The black ground comes only with a stream: a film without one is drawn below the
  // page, and black would cover it. While a stream has no picture yet, the face behind the video
  // shows through.
  return (
    <div
      className={classes(
        "relative flex size-full flex-col",
        film && "text-white",
        film?.stream && "bg-black",
      )}
    >
      {film && (
        <div className="absolute inset-0 after:absolute after:inset-0 after:bg-[linear-gradient(rgb(0_0_0/55%),transparent_22%,transparent_72%,rgb(0_0_0/65%))]">
          {film.stream && (
            // until the film has begun
            <div className="absolute inset-0 grid place-items-center">
              <CallFace person={person} className={FACE} />
            </div>
          )}
          <FilmView film={film} />
        </div>
      )}
      <div className="relative z-20">
        <TopKeys>
          {/* in the middle of the window; on narrow ones between the keys */}
          <SharingBanners
            className={classes(
              "wide:absolute wide:inset-x-40 wide:top-[calc(var(--sat)+16px)]",
              film && ON_FILM,
            )}
          />
        </TopKeys>
      </div>
      {!isGroup && <Previews films={films.previews} />}
      <div className={classes("relative min-h-0 flex-1 overflow-y-auto", film && ON_FILM)}>
        <div
          className={classes(
            "flex min-h-full flex-col gap-3 px-5 py-4",
            // beside the small films
            film ? "items-start pr-34 wide:pr-46" : "items-center justify-center text-center",
            // the soft look keeps the upper third of the window free, and some room above the keys
            isSoft &&
              "[@media(min-height:560px)]:justify-start [@media(min-height:560px)]:pt-[calc(35dvh-var(--sat)-64px)]",
            isSoft && (isRinging ? "pb-[max(1rem,27dvh-142px)]" : "pb-[max(1rem,17dvh-100px)]"),
          )}
        >
          {!film && <CallFace person={person} className={FACE} />}
          <div className={film ? undefined : "grid justify-items-center"}>
            <h2 className="text-large font-bold [overflow-wrap:anywhere]">{title}</h2>
            <div className="flex items-center gap-2 text-row" aria-live="polite">
              <span className="opacity-80">
                <CallStatus />
              </span>
              {state === "active" && quality && (
                <CallQualityBars quality={quality} onDark={Boolean(film)} align={film ? "start" : "center"} />
              )}
            </div>
          </div>
          {state === "active" &&
            peerNoMic &&
            line(<MicOff size={16} aria-hidden />, t("Собеседник без микрофона — отвечает в чате"))}
          <MicBanner />
          {!film && isTalking && person && (
            <ul className="max-h-[42vh] w-full max-w-100 overflow-y-auto">
              <ParticipantRow person={person} isThere={state === "active" || hasVoice} />
            </ul>
          )}
        </div>
      </div>
      <footer className={classes("relative z-10 px-4 pt-3 pb-[calc(var(--sab)+28px)]", film && ON_FILM)}>
        {isRinging ? <RingKeys isSoft={isSoft} /> : <ControlRow isSoft={isSoft} onAdd={onAdd} />}
      </footer>
    </div>
  );
}
