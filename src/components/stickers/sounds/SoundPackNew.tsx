/*
 * Holds the form for a new sound pack and sends it to the server. Name, cover and sounds stay in
 * local state until the user creates the pack; then the pack with its sounds goes first and the
 * cover second, as the cover needs the new pack's id. The upload goes on if the user leaves the
 * page, so its end is handled in two ways: open the new pack here, or offer it in a toast
 * elsewhere.
 */
import { Music2, Plus, X } from "lucide-react";
import { useState } from "react";
import { useNavigate } from "react-router";
import {
  HeaderButton,
  IconButton,
  Input,
  SettingsCard,
  SettingsPage,
  Spinner,
  useIsHere,
} from "@/components/kit";
import { packCoverUrl } from "@/components/stickers/packs";
import { takeFiles, useFileUrl } from "@/platform/files";
import { useT } from "@/platform/i18n";
import { navigate as navigateLater, shareSoundPackLink } from "@/platform/links";
import { runBusy } from "@/platform/log";
import { cutText } from "@/platform/text";
import { toast, toastFailure } from "@/platform/toast";
import { ApiError, api } from "@/server/api";
import { useTheme } from "@/stores/theme";
import { addSounds, LONGEST_TITLE, type NewSound, tellSoundsChanged } from "./packs";

/**
 * A hint for the file dialog: extensions stand beside the general audio type for systems that
 * don't report these files as audio. Browsers don't enforce it.
 */
const SOUND_FILES = "audio/*,.mp3,.wav,.ogg,.m4a,.aac,.caf";

/** A pack of one's own sounds. */
export default function SoundPackNew() {
  const t = useT();
  const navigate = useNavigate();
  const [name, setName] = useState("");
  // Closing the file dialog without a choice keeps the earlier cover, because the input's handler
  // falls back to it.
  const [cover, setCover] = useState<File | null>(null);
  // Each entry carries an id, by which renaming and removal find it; titles may repeat.
  const [sounds, setSounds] = useState<readonly NewSound[]>([]);
  const [isBusy, setBusy] = useState(false);
  // A ref rather than a plain value: create reads it after the upload, when a value captured at
  // the start would be stale.
  const isHere = useIsHere();
  const coverUrl = useFileUrl(cover);
  useTheme(); // draws substitute covers anew when the theme changes

  /** When only some sounds fail, the pack exists all the same: another try would make a second one. */
  const makePack = async () => {
    try {
      // The await matters: a promise returned without it would reject outside this try, and the
      // catch below would never see a partial failure.
      return await api.createSoundPack(name.trim(), sounds);
    } catch (error) {
      // An error without a pack means that there is nothing to go on with, so it passes to the
      // catch in create.
      if (!(error instanceof ApiError && error.pack)) throw error;
      toast.error(error.message);
      // From here on the partly filled pack is treated like a complete one: it gets its cover and
      // is opened.
      return error.pack;
    }
  };
  // Checks the form before anything is sent; a name of spaces alone counts as empty. The busy
  // state starts only after both checks, so a refused form stays editable.
  const create = async () => {
    if (!name.trim()) return toast.error(t("Придумайте название пака"));
    if (sounds.length === 0) return toast.error(t("Добавьте хотя бы один звук"));
    setBusy(true);
    try {
      const pack = await runBusy("upload", async () => {
        const made = await makePack();
        if (made && cover) {
          // A failed cover is caught right here. Let through, it would report the whole creation
          // as failed although the pack exists, and invite a second try.
          await api
            .setSoundPackCover(made.id, cover)
            .catch(() => toast.error(t("Пак создан, но обложка не загрузилась")));
        }
        return made;
      });
      // Sends an empty result down the same path as a failed request.
      if (!pack) throw new Error();
      // Comes before the check of the page, so that the change is announced whether or not the
      // user has stayed.
      tellSoundsChanged();
      const page = `/sp/${pack.id}`;
      if (!isHere.current) {
        // the user has left this page: offers the new one instead of opening it
        const open = { label: t("Открыть"), onClick: () => navigateLater(page) };
        toast.success(t("Пак создан"), { action: open });
        return;
      }
      toast.success(t("Пак создан"));
      // Replaces the form in the history: going back from the new pack skips the form, which could
      // otherwise create the pack again.
      void navigate(page, { replace: true });
      void shareSoundPackLink(pack.name, pack.id);
    } catch (error) {
      toastFailure(error, "Не удалось создать пак");
    }
    // Reached after failure too, which unlocks the form with all its entries for another try.
    setBusy(false);
  };

  return (
    <SettingsPage
      title={t("Новый пак звуков")}
      right={
        <HeaderButton busy={isBusy} onClick={() => void create()}>
          {t("Создать")}
        </HeaderButton>
      }
      className="gap-4"
    >
      {isBusy && (
        <p role="status" className="flex items-center gap-3 rounded-card bg-surface-4 px-4 py-3 text-row">
          <Spinner />
          {t("Загружаю звуки. Отсюда можно уйти — скажу, когда пак будет готов.")}
        </p>
      )}
      {/* changes made while the pack is sent wouldn't get into it */}
      <fieldset disabled={isBusy} className="contents">
        <div className="flex flex-wrap items-center gap-4">
          <label className="press relative size-24 shrink-0 cursor-pointer rounded-[25%] has-focus-visible:outline-2 has-focus-visible:outline-offset-2 has-focus-visible:outline-ring">
            <img
              src={coverUrl ?? packCoverUrl(null)}
              alt=""
              className="size-full rounded-[25%] object-cover"
            />
            <input
              type="file"
              accept="image/*"
              aria-label={t("Обложка пака")}
              className="sr-only"
              onChange={(event) => setCover(takeFiles(event)[0] ?? cover)}
            />
          </label>
          <p className="min-w-0 flex-[1_1_6.5rem] text-small text-balance text-muted-foreground">
            {cover ? t("Обложка выбрана") : t("Обложка необязательна — подставим свою")}
          </p>
        </div>
        <Input
          value={name}
          onChange={(event) => setName(cutText(event.target.value, LONGEST_TITLE))}
          placeholder={t("Название пака")}
          aria-label={t("Название пака")}
        />
        <label className="press flex min-h-11 cursor-pointer items-center has-disabled:opacity-50 justify-center gap-2 rounded-control bg-surface-4 px-5 text-row font-semibold hover:bg-surface-4/75 has-focus-visible:outline-2 has-focus-visible:outline-offset-2 has-focus-visible:outline-ring">
          <Plus size={19} />
          {t("Добавить звуки")}
          <input
            type="file"
            multiple
            accept={SOUND_FILES}
            className="sr-only"
            onChange={(event) => {
              // Read in the handler rather than in the updater below, which React may run later or
              // more than once.
              const files = takeFiles(event);
              setSounds((all) => addSounds(all, files));
            }}
          />
        </label>
        {sounds.length > 0 && (
          <SettingsCard>
            {sounds.map(({ id, title }) => (
              <div key={id} className="flex min-h-13 items-center gap-3 pr-2 pl-4">
                <Music2 size={18} className="shrink-0 text-primary" />
                <input
                  value={title}
                  aria-label={t("Название звука")}
                  onChange={({ target }) => {
                    // Cut on each change, so a title can't outgrow the limit even by pasting.
                    const next = cutText(target.value, LONGEST_TITLE);
                    // Replaces the one entry with this id and keeps the order and all other
                    // entries.
                    setSounds((all) =>
                      all.map((sound) => (sound.id === id ? { ...sound, title: next } : sound)),
                    );
                  }}
                  className="focus-inside min-h-11 min-w-0 flex-1 bg-transparent text-row"
                />
                <IconButton
                  label={t("Убрать")}
                  onClick={() => setSounds((all) => all.filter((sound) => sound.id !== id))}
                  className="text-muted-foreground"
                >
                  <X size={18} />
                </IconButton>
              </div>
            ))}
          </SettingsCard>
        )}
      </fieldset>
      <p className="px-1 text-small text-muted-foreground">
        {t(
          "Названия звуков видят те, кто добавит пак. После создания появится ссылка — по ней пак ставят себе одним нажатием.",
        )}
      </p>
    </SettingsPage>
  );
}
