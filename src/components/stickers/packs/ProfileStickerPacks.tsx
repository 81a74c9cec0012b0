/*
 * Shows the user's sticker packs, lets them remove or share one, and imports a new one from a
 * link. The page holds the list through usePackList; rows and the import card get only callbacks,
 * so changes to the list go through the page. An import that finishes leads to the new pack's
 * page, while onLost makes the page load the list again. Removing a pack changes the list in place
 * without another request.
 */
import { Link2, Trash2, X } from "lucide-react";
import { useCallback, useEffect, useState } from "react";
import { useNavigate } from "react-router";
import {
  Button,
  IconButton,
  Input,
  MaskIcon,
  SettingsCard,
  SettingsLabel,
  SettingsPage,
  useBusy,
} from "@/components/kit";
import { useT } from "@/platform/i18n";
import { askUntilAnswered, mediaUrl } from "@/server/api";
import type { StickerPack } from "@/server/api/records";
import { getMyPacks, isOwnPack } from "@/stores/stickers";
import { removePack, sharePack, tellRemoved } from "./handling";
import { type ImportProgress, useImport } from "./importing";
import { PackRow } from "./PackRow";
import { authorOf, countItems } from "./texts";

/** The user's packs; null until they are there, and with a failure as long as there was nothing to keep. */
function usePackList() {
  // Null means not loaded yet, an empty array means the user has no packs; the page's note tells
  // the two apart.
  const [packs, setPacks] = useState<StickerPack[] | null>(null);
  const [hasFailed, setFailed] = useState(false);
  const load = useCallback(async () => {
    try {
      setPacks(await getMyPacks());
      // A later success takes back an earlier failure.
      setFailed(false);
    } catch (error) {
      // The packs already loaded are kept, so a failed reload doesn't empty the list.
      setFailed(true);
      // Thrown on so that askUntilAnswered sees the failure too; reload swallows it, as the state
      // already tells of it.
      throw error;
    }
  }, []);
  // load keeps its identity, so this runs on mounting and not after each render.
  useEffect(() => askUntilAnswered(load), [load]);
  return { packs, setPacks, hasFailed, reload: () => void load().catch(() => {}) };
}

/** The user's collection of stickers and custom emoji, and the way to bring more into it. */
export default function ProfileStickerPacks() {
  const t = useT();
  const { packs, setPacks, hasFailed, reload } = usePackList();

  const remove = async (pack: StickerPack) => {
    // Settled before the removal, so that the request and the message afterwards speak of the same
    // case.
    const isOwn = isOwnPack(pack);
    // A falsy answer leaves the list as it is and shows no message.
    if (!(await removePack({ ...pack, isOwn }))) return;
    // Filters the list as it is now, not as it was when the removal began, since a reload or
    // another removal may have come in between. A list not loaded stays null.
    setPacks((known) => known?.filter(({ id }) => id !== pack.id) ?? null);
    tellRemoved(isOwn);
  };

  // Seen only when there are no packs to show. Failure is asked first, because after a failed
  // first load packs is still null and would read as loading.
  const note = hasFailed
    ? t("Не удалось загрузить паки")
    : packs
      ? t("Пока пусто. Добавьте набор по ссылке или сохраните чужой.")
      : t("Загрузка…");
  return (
    <SettingsPage title={t("Стикерпаки")}>
      <SettingsLabel>
        <Link2 size={15} />
        {t("Набор по ссылке")}
      </SettingsLabel>
      <ImportCard onLost={reload} />
      <SettingsLabel>{t("Мои наборы")}</SettingsLabel>
      <SettingsCard>
        {packs?.length ? (
          packs.map((pack) => <StickerPackRow key={pack.id} pack={pack} onRemove={() => remove(pack)} />)
        ) : (
          <p className="px-4 py-6 text-center text-row text-balance text-muted-foreground">{note}</p>
        )}
      </SettingsCard>
    </SettingsPage>
  );
}

function ImportCard({ onLost }: { onLost: () => void }) {
  const t = useT();
  const navigate = useNavigate();
  const [link, setLink] = useState("");
  const { start, isRunning, progress } = useImport({
    onFinished: (packId) => navigate(`/stp/${packId}`),
    onLost,
  });
  return (
    <SettingsCard>
      <form
        className="grid gap-3 p-4"
        onSubmit={async (event) => {
          // Without this the browser would send the form itself and load the page anew.
          event.preventDefault();
          // The field is emptied only when start gives a truthy answer; otherwise the link stays
          // for another try.
          if (await start(link.trim())) setLink("");
        }}
      >
        <Input
          value={link}
          onChange={(event) => setLink(event.target.value)}
          placeholder={t("Ссылка на набор стикеров или эмодзи")}
          aria-label={t("Ссылка на набор стикеров или эмодзи")}
          inputMode="url"
          autoCapitalize="off"
          autoCorrect="off"
          autoComplete="off"
          spellCheck={false}
        />
        <Button type="submit" disabled={isRunning || !link.trim()}>
          {isRunning ? t("Импортирую…") : t("Добавить набор")}
        </Button>
        {progress && <ProgressLine {...progress} />}
        <p className="text-small text-muted-foreground">
          {t(
            "Вставьте ссылку на набор стикеров или эмодзи — он появится в ваших наборах: стикеры — в панели стикеров, эмодзи — во вкладке «Эмодзи». Анимированные тоже играют.",
          )}
        </p>
      </form>
    </SettingsCard>
  );
}

function ProgressLine({ name, done, total }: ImportProgress) {
  const t = useT();
  // While the total is 0 the bar shows a stub of 5%, and the text a question mark; 3 of 12 gives
  // 25%.
  const percent = total ? Math.round((done / total) * 100) : 5;
  return (
    <div className="grid gap-1.5" aria-live="polite">
      <p className="figures text-small">
        {t("«{name}» — {done} из {total}", { name, done, total: total || "?" })}
      </p>
      <div className="h-1 overflow-hidden rounded-pill bg-surface-4">
        <div
          className="h-full rounded-pill bg-primary transition-[width] duration-normal"
          style={{ width: `${percent}%` }}
        />
      </div>
    </div>
  );
}

function StickerPackRow({ pack, onRemove }: { pack: StickerPack; onRemove: () => Promise<void> }) {
  const t = useT();
  // An own pack is deleted, another's only leaves the collection; label and icon say which.
  const isOwn = isOwnPack(pack);
  // The button is disabled while the promise of onRemove is pending, so onRemove has to return it
  // for a second press to be held off.
  const [isBusy, run] = useBusy();
  return (
    <PackRow
      path={`/stp/${pack.id}`}
      picture={
        pack.cover ? (
          <img src={mediaUrl(pack.cover)} alt="" className="size-11 object-contain" />
        ) : (
          <MaskIcon name="rowSticker" size={24} className="text-muted-foreground" />
        )
      }
      name={pack.name}
      facts={[countItems(pack), authorOf(pack)]}
      shareLabel={t("Поделиться набором")}
      onShare={() => void sharePack(pack)}
    >
      <IconButton
        label={isOwn ? t("Удалить набор") : t("Убрать из моих")}
        disabled={isBusy}
        onClick={() => void run(onRemove)}
        className="text-muted-foreground"
      >
        {isOwn ? <Trash2 size={18} /> : <X size={19} />}
      </IconButton>
    </PackRow>
  );
}
