/*
 * Draws one pack from two independent requests, one for the pack and one for its items, so the
 * head can appear before the items have come. LinkedPackPage shows the loading and missing states
 * itself and calls the children only with a ready pack. PackActions hands a changed copy of the
 * pack back after saving or unsaving, and that copy redraws the head, the button and the items.
 * Deletion changes nothing here and leaves for the list of packs instead.
 */
import { useNavigate } from "react-router";
import { Button, MaskIcon, useBusy, useIsHere } from "@/components/kit";
import { CustomEmoji, StickerView } from "@/components/stickers/animated";
import { translateInContext, useT } from "@/platform/i18n";
import { returnTo, stickerPackLink } from "@/platform/links";
import { toast } from "@/platform/toast";
import { api, useAsked } from "@/server/api";
import type { Sticker, StickerPack } from "@/server/api/records";
import { isOwnPack, tellPacksChanged } from "@/stores/stickers";
import { AdultPackNotice } from "./AdultLock";
import { removePack, tellRemoved } from "./handling";
import { LinkedPackPage, openedByLink, PackHead } from "./linked";
import { authorOf, countItems } from "./texts";

/** One pack of stickers or custom emoji, for everybody who has its link. */
function StickerPackPage({ id }: { id: string }) {
  const t = useT();
  const [loaded, change] = useAsked(id, () => api.getStickerPack(id));
  const [found] = useAsked(id, () => api.getStickers(id));
  // Every state but ready counts as no items: PackFace then draws its icon and PackItems a line of
  // text.
  const items = found.state === "ready" ? found.value : [];
  // The kind is unknown until the pack is ready, so the title reads as for stickers until then.
  const isEmoji = loaded.state === "ready" && loaded.value.kind === "emoji";
  return (
    <LinkedPackPage
      title={isEmoji ? t("Набор эмодзи") : t("Стикерпак")}
      link={stickerPackLink(id)}
      pack={loaded}
    >
      {(pack) => {
        // An empty string means that no author's name is known, which picks the text without a
        // name below.
        const author = authorOf(pack);
        return (
          <>
            <PackHead
              picture={<PackFace pack={pack} first={items[0]} />}
              name={pack.name}
              isAdult={pack.is_adult}
              facts={[author ? t("Автор: {name}", { name: author }) : t("Без автора"), countItems(pack)]}
            />
            {pack.adult_locked && <AdultPackNotice />}
            <PackActions pack={pack} onChanged={change} />
            {!pack.adult_locked && <PackItems pack={pack} items={items} />}
          </>
        );
      }}
    </LinkedPackPage>
  );
}

/**
 * The wrapper takes the id from the route and uses it as the key, so going from one pack to
 * another mounts a new page with fresh state.
 */
export default openedByLink(StickerPackPage);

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

const PackFace = ({ pack, first }: { pack: StickerPack; first?: Sticker }) =>
  first ? (
    <PackItem pack={pack} item={first} className={pack.kind === "emoji" ? "size-24" : "size-32"} />
  ) : (
    <MaskIcon name="rowSticker" size={48} className="text-subtle-foreground" />
  );

/**
 * The order of the checks matters: the owner can delete even a locked pack, somebody else sees no
 * button on a locked one, and on the rest gets the button that saves or unsaves.
 */
function PackActions({ pack, onChanged }: { pack: StickerPack; onChanged: (pack: StickerPack) => void }) {
  const t = useT();
  const navigate = useNavigate();
  const [isBusy, run] = useBusy();
  const isHere = useIsHere();

  // A rejected request leaves at its await, so neither the toast nor the changed pack follows and
  // the button keeps its old meaning.
  const toggleSaved = async () => {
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
    tellPacksChanged(pack.id);
  };
  const remove = async () => {
    // False covers both a declined question and a failed request; removePack has already shown the
    // failure, so there is nothing to add.
    if (!(await removePack({ ...pack, isOwn: true }))) return;
    tellRemoved(true);
    // Read only after the waiting: whoever has gone elsewhere meanwhile must not be pulled to the
    // list.
    if (isHere.current) returnTo("/profile/stickerpacks", navigate);
  };

  if (isOwnPack(pack)) {
    return (
      <div className="grid justify-items-center gap-2">
        <p className="text-small text-muted-foreground">{t("Это твой пак — он уже у тебя")}</p>
        <Button
          variant="ghost"
          disabled={isBusy}
          onClick={() => void run(remove)}
          className="text-destructive"
        >
          {t("Удалить набор")}
        </Button>
      </div>
    );
  }
  if (pack.adult_locked) return null;
  return (
    <Button
      variant={pack.is_saved ? "secondary" : "primary"}
      disabled={isBusy}
      onClick={() => void run(toggleSaved)}
    >
      {pack.is_saved ? t("Убрать из моих") : translateInContext("packs", "Добавить себе")}
    </Button>
  );
}

function PackItems({ pack, items }: { pack: StickerPack; items: readonly Sticker[] }) {
  const t = useT();
  const isEmoji = pack.kind === "emoji";
  // Also true while the request for the items is still under way.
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
