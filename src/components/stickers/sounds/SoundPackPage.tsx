import { Check, Square } from "lucide-react";
import { type ReactNode, useEffect, useState } from "react";
import { Navigate, useParams } from "react-router";
import { Button, classes, IconButton, MaskIcon, PageHeader, SettingsCard, Spinner } from "@/components/kit";
import { AdultBadge, AdultPackNotice, packCoverUrl } from "@/components/stickers/packs";
import { copyText } from "@/platform/files";
import { translateInContext, useT } from "@/platform/i18n";
import { leavePage, soundPackLink } from "@/platform/links";
import { toast, toastFailure } from "@/platform/toast";
import { api, hasAccessToken } from "@/server/api";
import type { SoundPack } from "@/server/api/records";
import { useTheme } from "@/stores/theme";
import { countSounds, tellSoundsChanged } from "./packs";
import { usePackPlayer } from "./player";

/** One pack of sounds, for everybody who has its link. */
export default function SoundPackPage() {
  const { id = "" } = useParams();
  // somebody who isn't signed in would read that a good pack doesn't exist
  if (!hasAccessToken()) return <Navigate to={`/auth?next=${encodeURIComponent(`/sp/${id}`)}`} replace />;
  return <PackPage key={id} id={id} />;
}

function PackPage({ id }: { id: string }) {
  const t = useT();
  const [pack, setPack] = useState<SoundPack | "loading" | "missing">("loading");
  useEffect(() => {
    let isHere = true;
    api.getSoundPack(id).then(
      (found) => isHere && setPack(found),
      () => isHere && setPack("missing"),
    );
    return () => {
      isHere = false;
    };
  }, [id]);
  const copyLink = async () => {
    try {
      await copyText(soundPackLink(id));
      toast.success(t("Ссылка скопирована"));
    } catch {
      toast.error(t("Не удалось скопировать"));
    }
  };
  return (
    <div className="relative flex h-full flex-col bg-background">
      <PageHeader
        title={t("Пак звуков")}
        onBack={leavePage}
        right={
          <IconButton label={t("Поделиться")} onClick={copyLink}>
            <MaskIcon name="share" size={[18, 20]} />
          </IconButton>
        }
      />
      <main data-scroll className="under-header min-h-0 flex-1 overflow-y-auto">
        <div className="mx-auto flex max-w-[40rem] flex-col gap-4 px-4 pt-4 pb-[calc(var(--sab)+24px)]">
          {pack === "loading" && (
            <p className="grid justify-items-center gap-3 py-16 text-row text-muted-foreground">
              <Spinner />
              {t("Загрузка…")}
            </p>
          )}
          {pack === "missing" && (
            <p className="py-16 text-center text-row text-muted-foreground">
              {t("Пак не найден или приватный")}
            </p>
          )}
          {typeof pack === "object" && <PackContent pack={pack} onChanged={setPack} />}
        </div>
      </main>
    </div>
  );
}

interface PackContentProps {
  pack: SoundPack;
  onChanged: (pack: SoundPack) => void;
}

function PackContent({ pack, onChanged }: PackContentProps) {
  const t = useT();
  const { name, cover_url, is_adult, adult_locked, is_default, creator, mine, sounds = [] } = pack;
  useTheme(); // without a cover it has one in its colours
  const author = is_default
    ? t("Стандартный пак")
    : creator
      ? t("Автор: {name}", { name: creator })
      : t("Без автора");
  return (
    <>
      <header className="grid justify-items-center gap-1 text-center">
        <img
          src={packCoverUrl(cover_url)}
          alt=""
          className="mb-2 size-32 rounded-[32px] object-cover lift-1"
        />
        <h2 className="text-large font-bold text-balance break-words">
          {name} {is_adult && <AdultBadge />}
        </h2>
        <p className="text-small text-muted-foreground">
          {author} · {countSounds(pack)}
        </p>
      </header>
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

function AddButton({ pack, onChanged }: PackContentProps) {
  const t = useT();
  const [isBusy, setBusy] = useState(false);
  const { id, added } = pack;
  const toggle = async () => {
    setBusy(true);
    try {
      if (added) {
        await api.removeSoundPack(id);
        toast.success(t("Пак убран"));
      } else {
        await api.addSoundPack(id);
        toast.success(t("Пак добавлен — звуки появятся в «Мой звук»"));
      }
      onChanged({ ...pack, added: !added });
      tellSoundsChanged();
    } catch (error) {
      toastFailure(error, "Не получилось");
    }
    setBusy(false);
  };
  return (
    <Button variant={added ? "secondary" : "primary"} disabled={isBusy} onClick={toggle}>
      {added ? t("Убрать из моих") : translateInContext("packs", "Добавить себе")}
    </Button>
  );
}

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
