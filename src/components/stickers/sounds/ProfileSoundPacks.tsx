/*
 * Draws the settings page for sound packs: open a pack by its link, start a new one, see one's own
 * and drop added ones. Both lists come from the server through useList and load independently, so
 * one section can show rows while the other still waits. A removal runs from the row's button
 * through the page's handler to the server, after which the handler trims the local list itself.
 */
import { Link2, Plus } from "lucide-react";
import { type ReactNode, useState } from "react";
import { useNavigate } from "react-router";
import { Button, Input, SettingsCard, SettingsLabel, SettingsPage, useBusy } from "@/components/kit";
import { PackRow, packCoverUrl, sharePack } from "@/components/stickers/packs";
import { publicWebBase } from "@/platform/host";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { SoundPack } from "@/server/api/records";
import { useTheme } from "@/stores/theme";
import { countSounds, packIdIn, tellSoundsChanged } from "./packs";
import { useList } from "./useList";

/** The sounds that one can choose from: own packs and those of others. */
export default function ProfileSoundPacks() {
  const t = useT();
  const navigate = useNavigate();
  const [added, setAdded] = useList(api.listAddedSoundPacks);
  const [mine] = useList(api.listMySoundPacks);
  useTheme(); // draws substitute covers anew when the theme changes

  // The server call comes first: when it fails, the rest is skipped, so the row stays and no
  // success is shown.
  const remove = async ({ id, name }: SoundPack) => {
    await api.removeSoundPack(id);
    // Works on the newest list, as another row may have gone during the wait. A null list stays
    // null, which the page reads as still loading.
    setAdded((packs) => packs?.filter((pack) => pack.id !== id) ?? null);
    toast.success(t("«{name}» убран", { name }));
    tellSoundsChanged();
  };
  // Shown in place of rows. An empty array is truthy and gives the first text; null gives the
  // loading one.
  const note = added
    ? t("Пока ничего. Базовые звуки уже у тебя; чужие паки добавляются по ссылке, которой делится автор.")
    : t("Загрузка…");
  return (
    <SettingsPage title={t("Паки звуков")}>
      <SettingsLabel>
        <Link2 size={15} />
        {t("Добавить по ссылке")}
      </SettingsLabel>
      <LinkCard />
      <Button variant="secondary" className="mt-3" onClick={() => navigate("/profile/soundpacks/new")}>
        <Plus size={19} />
        {t("Создать свой пак")}
      </Button>
      {mine && mine.length > 0 && (
        <>
          <SettingsLabel>{t("Мои паки")}</SettingsLabel>
          <SettingsCard>
            {mine.map((pack) => (
              <SoundPackRow key={pack.id} pack={pack} more={t("правка в студии")} />
            ))}
          </SettingsCard>
        </>
      )}
      <SettingsLabel>{t("Добавленные")}</SettingsLabel>
      <SettingsCard>
        {added?.length ? (
          added.map((pack) => (
            <SoundPackRow key={pack.id} pack={pack} more={pack.creator}>
              <RemoveButton onRemove={() => remove(pack)} />
            </SoundPackRow>
          ))
        ) : (
          <p className="px-4 py-6 text-center text-row text-balance text-muted-foreground">{note}</p>
        )}
      </SettingsCard>
    </SettingsPage>
  );
}

/**
 * Being a component of its own, it holds a busy flag per row: a running removal disables its own
 * button, while other packs can still be removed.
 */
function RemoveButton({ onRemove }: { onRemove: () => Promise<void> }) {
  const t = useT();
  const [isBusy, run] = useBusy();
  return (
    <Button
      size="small"
      variant="ghost"
      disabled={isBusy}
      onClick={() => void run(onRemove)}
      className="px-2"
    >
      {t("Убрать")}
    </Button>
  );
}

function LinkCard() {
  const t = useT();
  const navigate = useNavigate();
  const [link, setLink] = useState("");
  // Serves both as the placeholder and in the error text, so the two show the same form of link.
  const example = `${publicWebBase()}/sp/…`;
  return (
    <SettingsCard>
      <form
        className="flex flex-wrap gap-2 p-3"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and reload the page.
          event.preventDefault();
          // Only the id is taken from the pasted text. The route is built anew from it, so the app
          // stays on its own address whatever host the link named.
          const id = packIdIn(link);
          if (id) void navigate(`/sp/${id}`);
          else toast.error(t("Нужна ссылка вида {url}", { url: example }));
        }}
      >
        <Input
          value={link}
          onChange={(event) => setLink(event.target.value)}
          placeholder={example}
          aria-label={t("Добавить по ссылке")}
          inputMode="url"
          autoCapitalize="off"
          autoCorrect="off"
          autoComplete="off"
          spellCheck={false}
          className="w-auto min-w-0 flex-[1_1_9rem]"
        />
        <Button type="submit" className="min-h-10 py-1">
          {t("Открыть")}
        </Button>
      </form>
    </SettingsCard>
  );
}

interface SoundPackRowProps {
  pack: SoundPack;
  /** Text after the number of sounds. */
  more?: string | null;
  children?: ReactNode;
}

/**
 * Shared by both lists: own packs pass no children, added ones pass the remove button.
 */
function SoundPackRow({ pack, more, children }: SoundPackRowProps) {
  const t = useT();
  const { id, name, cover_url } = pack;
  return (
    <PackRow
      path={`/sp/${id}`}
      picture={<img src={packCoverUrl(cover_url)} alt="" className="size-11 rounded-[25%] object-cover" />}
      name={name}
      facts={[countSounds(pack), more]}
      shareLabel={t("Поделиться паком")}
      onShare={() => void sharePack({ id, name, kind: "sound" })}
    >
      {children}
    </PackRow>
  );
}
