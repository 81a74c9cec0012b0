/*
 * Shows one sound pack to whoever opens its link, and lets them listen to it and add or remove it.
 * The page asks for the pack by id and passes it down to the content. After adding or removing,
 * the button hands a changed copy back up through onChanged, which redraws the content from the
 * new state. The flags of the pack decide which parts appear.
 */
import { Check, Square } from "lucide-react";
import type { ReactNode } from "react";
import { Button, classes, MaskIcon, SettingsCard, useBusy } from "@/components/kit";
import {
  AdultPackNotice,
  LinkedPackPage,
  openedByLink,
  PackHead,
  packCoverUrl,
} from "@/components/stickers/packs";
import { translateInContext, useT } from "@/platform/i18n";
import { soundPackLink } from "@/platform/links";
import { toast } from "@/platform/toast";
import { api, useAsked } from "@/server/api";
import type { SoundPack } from "@/server/api/records";
import { useTheme } from "@/stores/theme";
import { countSounds, tellSoundsChanged } from "./packs";
import { usePackPlayer } from "./player";

/** One pack of sounds, for everybody who has its link. */
function SoundPackPage({ id }: { id: string }) {
  const t = useT();
  // The second value replaces the loaded pack in place, so a change made by the button shows
  // without asking the server again.
  const [loaded, change] = useAsked(id, () => api.getSoundPack(id));
  return (
    <LinkedPackPage title={t("Пак звуков")} link={soundPackLink(id)} pack={loaded}>
      {(pack) => <PackContent pack={pack} onChanged={change} />}
    </LinkedPackPage>
  );
}

export default openedByLink(SoundPackPage);

interface PackContentProps {
  pack: SoundPack;
  /**
   * Takes the whole pack, not just the changed fields.
   */
  onChanged: (pack: SoundPack) => void;
}

function PackContent({ pack, onChanged }: PackContentProps) {
  const t = useT();
  // The list of sounds may be absent from the answer; the empty default lets the length check
  // below work without it.
  const { name, cover_url, is_adult, adult_locked, is_default, creator, mine, sounds = [] } = pack;
  useTheme(); // draws substitute covers anew when the theme changes
  // The default flag wins over a creator's name: a default pack with a creator still gets the
  // standard label. A missing or empty name gives the last text.
  const author = is_default
    ? t("Стандартный пак")
    : creator
      ? t("Автор: {name}", { name: creator })
      : t("Без автора");
  // The add button needs a pack that is neither default, nor one's own, nor locked. Locking also
  // hides the sounds, but an owner still sees the note that the pack is theirs.
  return (
    <>
      <PackHead
        picture={
          <img src={packCoverUrl(cover_url)} alt="" className="size-32 rounded-[25%] object-cover lift-1" />
        }
        name={name}
        isAdult={is_adult}
        facts={[author, countSounds(pack)]}
      />
      {adult_locked && <AdultPackNotice />}
      {!is_default && !mine && !adult_locked && <AddButton pack={pack} onChanged={onChanged} />}
      {mine && <Owned>{t("Это твой пак — он уже у тебя")}</Owned>}
      {is_default && <Owned>{t("Стандартный пак — он есть у всех")}</Owned>}
      {!adult_locked && sounds.length > 0 && <SoundList sounds={sounds} />}
    </>
  );
}

const Owned = ({ children }: { children: ReactNode }) => (
  <p className="flex items-center justify-center gap-1.5 text-small text-muted-foreground">
    <Check size={16} className="text-success" />
    {children}
  </p>
);

/**
 * One button for both directions; the pack's added flag picks the request, the colour and the
 * label.
 */
function AddButton({ pack, onChanged }: PackContentProps) {
  const t = useT();
  const [isBusy, run] = useBusy();
  const { id, added } = pack;
  // State changes only after the request has succeeded. If it fails, neither the toast nor the
  // flag changes, so the button still shows the last confirmed state.
  const toggle = async () => {
    if (added) {
      await api.removeSoundPack(id);
      toast.success(t("Пак убран"));
    } else {
      await api.addSoundPack(id);
      toast.success(t("Пак добавлен — звуки появятся в «Мой звук»"));
    }
    // The flag is flipped locally in a copy; all other fields, the sounds included, stay as
    // loaded.
    onChanged({ ...pack, added: !added });
    tellSoundsChanged();
  };
  return (
    <Button variant={added ? "secondary" : "primary"} disabled={isBusy} onClick={() => void run(toggle)}>
      {added ? t("Убрать из моих") : translateInContext("packs", "Добавить себе")}
    </Button>
  );
}

/**
 * One player serves the whole list and names a single playing id, so at most one sound is marked
 * as playing.
 */
function SoundList({ sounds }: { sounds: NonNullable<SoundPack["sounds"]> }) {
  const [playingId, toggle] = usePackPlayer();
  return (
    <SettingsCard>
      {sounds.map((sound) => {
        const isPlaying = sound.id === playingId;
        return (
          <button
            key={sound.id}
            type="button"
            aria-pressed={isPlaying}
            onClick={() => void toggle(sound)}
            className="focus-inside flex min-h-14 w-full items-center gap-3 px-4 py-2 text-left text-row transition-colors hover:bg-ink/4"
          >
            <span
              className={classes(
                "grid size-9 shrink-0 place-items-center rounded-pill",
                isPlaying ? "bg-primary text-primary-foreground" : "bg-primary/12 text-primary",
              )}
            >
              {isPlaying ? <Square size={13} fill="currentColor" /> : <MaskIcon name="soundPlay" size={15} />}
            </span>
            <span className="min-w-0 truncate">{sound.name}</span>
          </button>
        );
      })}
    </SettingsCard>
  );
}
