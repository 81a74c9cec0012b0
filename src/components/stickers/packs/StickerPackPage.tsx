import { useEffect, useRef, useState } from "react";
import { Navigate, useNavigate, useParams } from "react-router";
import { askConfirm, Button, IconButton, MaskIcon, PageHeader, Spinner } from "@/components/kit";
import { CustomEmoji, StickerView } from "@/components/stickers/animated";
import { copyText } from "@/platform/files";
import { translateInContext, useT } from "@/platform/i18n";
import { leavePage, stickerPackLink } from "@/platform/links";
import { toast } from "@/platform/toast";
import { api, hasAccessToken } from "@/server/api";
import type { Sticker, StickerPack } from "@/server/api/records";
import { isOwnPack, tellPacksChanged } from "@/stores/stickers";
import { AdultBadge, AdultPackNotice } from "./AdultLock";
import { authorOf, countOf, deleteQuestion, failureText } from "./texts";

type Loaded = { state: "loading" } | { state: "missing" } | { state: "there"; pack: StickerPack };

/** The pack and its content, each as soon as it is there. */
function usePack(id: string) {
  const [loaded, setLoaded] = useState<Loaded>({ state: "loading" });
  const [items, setItems] = useState<Sticker[]>([]);
  useEffect(() => {
    let isWanted = true;
    setLoaded({ state: "loading" });
    setItems([]);
    api.getStickerPack(id).then(
      (pack) => isWanted && setLoaded({ state: "there", pack }),
      () => isWanted && setLoaded({ state: "missing" }),
    );
    api.getStickers(id).then(
      (stickers) => isWanted && setItems(stickers),
      () => {}, // the page says that they are on their way
    );
    return () => {
      isWanted = false;
    };
  }, [id]);
  return { loaded, items, setPack: (pack: StickerPack) => setLoaded({ state: "there", pack }) };
}

/** One pack of stickers or custom emoji, for everybody who has its link. */
export default function StickerPackPage() {
  const { id = "" } = useParams();
  // somebody who isn't signed in would read that a good pack doesn't exist
  if (!hasAccessToken()) return <Navigate to={`/auth?next=${encodeURIComponent(`/stp/${id}`)}`} replace />;
  return <PackPage key={id} id={id} />;
}

function PackPage({ id }: { id: string }) {
  const t = useT();
  const { loaded, items, setPack } = usePack(id);
  const pack = loaded.state === "there" ? loaded.pack : null;
  const copyLink = async () => {
    try {
      await copyText(stickerPackLink(id));
      toast.success(t("Ссылка скопирована"));
    } catch {
      toast.error(t("Не удалось скопировать"));
    }
  };
  return (
    <div className="relative flex h-full flex-col bg-background">
      <PageHeader
        title={pack?.kind === "emoji" ? t("Набор эмодзи") : t("Стикерпак")}
        onBack={leavePage}
        right={
          <IconButton label={t("Поделиться")} onClick={copyLink}>
            <MaskIcon name="share" size={[18, 20]} />
          </IconButton>
        }
      />
      <main data-scroll className="under-header min-h-0 flex-1 overflow-y-auto">
        <div className="mx-auto flex max-w-[40rem] flex-col gap-4 px-4 pt-4 pb-[calc(var(--sab)+24px)]">
          {loaded.state === "loading" && (
            <p className="grid justify-items-center gap-3 py-16 text-row text-muted-foreground">
              <Spinner />
              {t("Загрузка…")}
            </p>
          )}
          {loaded.state === "missing" && (
            <p className="py-16 text-center text-row text-muted-foreground">
              {t("Пак не найден или приватный")}
            </p>
          )}
          {pack && (
            <>
              <PackHead pack={pack} first={items[0]} />
              {pack.adult_locked && <AdultPackNotice />}
              <PackActions pack={pack} onChanged={setPack} />
              {!pack.adult_locked && <PackItems pack={pack} items={items} />}
            </>
          )}
        </div>
      </main>
    </div>
  );
}

function PackItem({ pack, item, className }: { pack: StickerPack; item: Sticker; className: string }) {
  const { file_url, emoji, repaint } = item;
  return pack.kind === "emoji" ? (
    <CustomEmoji
      url={file_url}
      repaint={repaint}
      alt={emoji ?? ""}
      className={`block object-contain ${className}`}
    />
  ) : (
    <StickerView url={file_url} alt={emoji ?? ""} className={className} />
  );
}

function PackHead({ pack, first }: { pack: StickerPack; first?: Sticker }) {
  const t = useT();
  const author = authorOf(pack);
  return (
    <header className="grid justify-items-center gap-1 text-center">
      <div className="mb-2 grid size-32 place-items-center">
        {first ? (
          <PackItem pack={pack} item={first} className={pack.kind === "emoji" ? "size-24" : "size-32"} />
        ) : (
          <MaskIcon name="rowSticker" size={48} className="text-subtle-foreground" />
        )}
      </div>
      <h2 className="text-large font-bold text-balance break-words">
        {pack.name} {pack.is_adult && <AdultBadge />}
      </h2>
      <p className="text-small text-muted-foreground">
        {author ? t("Автор: {name}", { name: author }) : t("Без автора")} · {countOf(pack)}
      </p>
    </header>
  );
}

function PackActions({ pack, onChanged }: { pack: StickerPack; onChanged: (pack: StickerPack) => void }) {
  const t = useT();
  const navigate = useNavigate();
  const [isBusy, setBusy] = useState(false);
  const isHere = useRef(true);
  useEffect(() => {
    isHere.current = true;
    return () => {
      isHere.current = false;
    };
  }, []);

  const run = async (act: () => Promise<void>) => {
    setBusy(true);
    try {
      await act();
      tellPacksChanged(pack.id);
    } catch (error) {
      toast.error(failureText(error));
    }
    setBusy(false);
  };
  const toggleSaved = () =>
    run(async () => {
      if (pack.is_saved) {
        await api.unsaveStickerPack(pack.id);
        toast.success(t("Пак убран"));
      } else {
        await api.saveStickerPack(pack.id);
        toast.success(
          pack.kind === "emoji"
            ? t("Набор добавлен — он появится в панели эмодзи")
            : t("Пак добавлен — он появится в панели стикеров"),
        );
      }
      onChanged({ ...pack, is_saved: !pack.is_saved });
    });
  const remove = async () => {
    if (!(await askConfirm(deleteQuestion(pack), { ok: t("Удалить") }))) return;
    await run(async () => {
      await api.deleteStickerPack(pack.id);
      toast.success(t("Набор удалён"));
      if (isHere.current) navigate("/profile/stickerpacks", { replace: true });
    });
  };

  if (isOwnPack(pack)) {
    return (
      <div className="grid justify-items-center gap-2">
        <p className="text-small text-muted-foreground">{t("Это твой пак — он уже у тебя")}</p>
        <Button variant="ghost" disabled={isBusy} onClick={remove} className="text-destructive">
          {t("Удалить набор")}
        </Button>
      </div>
    );
  }
  if (pack.adult_locked) return null;
  return (
    <Button variant={pack.is_saved ? "secondary" : "primary"} disabled={isBusy} onClick={toggleSaved}>
      {pack.is_saved ? t("Убрать из моих") : translateInContext("packs", "Добавить себе")}
    </Button>
  );
}

function PackItems({ pack, items }: { pack: StickerPack; items: readonly Sticker[] }) {
  const t = useT();
  const isEmoji = pack.kind === "emoji";
  if (items.length === 0) {
    return (
      <p className="py-10 text-center text-row text-muted-foreground">
        {isEmoji ? t("Эмодзи ещё грузятся") : t("Стикеры ещё грузятся")}
      </p>
    );
  }
  return (
    <div className={isEmoji ? "grid grid-cols-6 gap-2 wide:grid-cols-8" : "grid grid-cols-4 gap-2"}>
      {items.map((item) => (
        <div
          key={item.id}
          className={isEmoji ? "aspect-square p-1.5" : "aspect-square rounded-input bg-surface-4/50 p-2"}
        >
          <PackItem pack={pack} item={item} className="size-full" />
        </div>
      ))}
    </div>
  );
}
