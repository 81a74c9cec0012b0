/*
 * Sets, hides or removes the wallpaper of a chat, for everybody or for the user alone. Setting
 * takes two steps: a row stores the scope and opens the hidden file input, whose change event then
 * sends the file with that scope. Clearing goes straight to the server. Both end in `change`,
 * which reports success, tells the caller and closes the sheet. The animation switch stands apart:
 * it writes a setting at once and leaves the sheet open.
 */
import { EyeOff, Film, Image, type LucideIcon, RotateCcw, Trash2, User, Users } from "lucide-react";
import { type ChangeEvent, type ReactNode, useId, useRef, useState } from "react";
import { classes, DialogDescription, Sheet, Spinner, Switch, useBusy, useOwnClose } from "@/components/kit";
import { takeFiles } from "@/platform/files";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { Chat } from "@/server/api/records";
import { useSetting, writeSetting } from "@/stores/settings";

/**
 * "chat" is the wallpaper that everybody sees, "me" the user's own setting, which goes before it.
 */
type Scope = "chat" | "me";

interface ChatWallpaperSheetProps {
  chat: Pick<Chat, "id" | "kind" | "wallpaper" | "my_wallpaper">;
  onClose: () => void;
  /** After every change, before the sheet closes: the caller asks for the chat again. */
  onChanged: () => void;
  /** Whether the user may change what everybody sees; in channels the owner and the administrators. */
  canShared?: boolean;
}

export default function ChatWallpaperSheet(props: ChatWallpaperSheetProps) {
  // Left out, `canShared` counts as true, so a caller has to pass false to hide the rows that
  // change the shared wallpaper.
  const { chat, onClose, canShared = true } = props;
  const t = useT();
  const close = useOwnClose(onClose);
  const [isBusy, run] = useBusy();
  // Has to outlive the file dialog: it is set when a row is pressed and read only when a file has
  // been chosen.
  const [scope, setScope] = useState<Scope>("chat");
  const chooser = useRef<HTMLInputElement>(null);
  const isAnimated = useSetting("wallpaper_anim");
  const switchId = useId();
  const isChannel = chat.kind === "channel";

  // The one path for every request. `run` keeps `isBusy` up meanwhile, which disables the rows
  // through their fieldset, so a second request can't be started from them.
  const change = (work: () => Promise<unknown>, done: string, failure: string) =>
    run(async () => {
      // When this rejects, the lines below are skipped: no success is reported, the caller isn't
      // told, and the sheet stays open for another try.
      await work();
      toast.success(done);
      props.onChanged();
      close();
    }, failure);
  // The dialog is opened within the press itself, because browsers open a file chooser only in
  // answer to the user. The new scope is rendered long before a file comes back, so `hang` sees
  // it.
  const choose = (wanted: Scope) => {
    setScope(wanted);
    chooser.current?.click();
  };
  const hang = (event: ChangeEvent<HTMLInputElement>) => {
    const [file] = takeFiles(event);
    // Without a file nothing is sent; the stored scope does no harm, as the next press on a row
    // sets it again.
    if (!file) return;
    void change(
      () => api.setChatWallpaper(chat.id, file, scope),
      scope === "chat" ? t("Обои поставлены для всех") : t("Обои поставлены только у вас"),
      "Не удалось поставить обои",
    );
  };
  // Hiding and going back to the shared wallpaper both use the scope "me" and differ in the flag.
  // With `true` the user sees no wallpaper although the chat has one; without it their own setting
  // is dropped and the chat's shows again.
  const clear = (from: Scope, done: string, isHiding = false) =>
    change(() => api.clearChatWallpaper(chat.id, from, isHiding), done, "Не вышло");

  // The rows follow from what is set. With a shared wallpaper, an own setting and `canShared`
  // there are five; without `canShared` the first and the last fall away and three remain.
  return (
    <Sheet title={t("Обои чата")} icon={Image} onClose={onClose} scrimClassName="bg-black/40">
      <DialogDescription className="-mt-3">
        {t("Фото, gif или видео с устройства. Растягиваются на весь экран чата.")}
      </DialogDescription>
      <input
        ref={chooser}
        type="file"
        accept="image/*,video/*,.gif"
        className="hidden"
        aria-hidden
        tabIndex={-1}
        onChange={hang}
      />
      <fieldset disabled={isBusy} className="-mx-3 grid min-w-0">
        {canShared && (
          <Row
            icon={Users}
            title={isChannel ? t("Поставить для канала") : t("Поставить для всех")}
            details={isChannel ? t("Увидят все подписчики") : t("Увидит и собеседник")}
            onClick={() => choose("chat")}
          />
        )}
        <Row
          icon={User}
          title={t("Поставить только для себя")}
          details={t("Поверх общих, у собеседника останутся его")}
          onClick={() => choose("me")}
        />
        {chat.wallpaper && (
          <Row
            icon={EyeOff}
            title={t("Скрыть обои у себя")}
            details={t("Общие останутся у собеседника")}
            onClick={() => clear("me", t("У вас обоев не будет"), true)}
          />
        )}
        {chat.my_wallpaper && (
          <Row
            icon={RotateCcw}
            title={t("Убрать свои настройки")}
            details={t("Показывать как у чата")}
            onClick={() => clear("me", t("Снова как у чата"))}
          />
        )}
        {chat.wallpaper && canShared && (
          <Row
            icon={Trash2}
            title={t("Убрать обои для всех")}
            isDanger
            onClick={() => clear("chat", t("Обои чата убраны"))}
          />
        )}
      </fieldset>
      <div className="flex items-center gap-3 border-t border-divider pt-4">
        <RowText
          icon={Film}
          title={<span id={switchId}>{t("Анимация обоев")}</span>}
          details={
            isAnimated ? t("Видео-обои двигаются") : t("Вместо видео — неподвижный кадр (экономит батарею)")
          }
        />
        <Switch
          aria-labelledby={switchId}
          checked={isAnimated}
          onCheckedChange={(isOn) => writeSetting("wallpaper_anim", isOn)}
        />
      </div>
      {isBusy && (
        <p role="status" className="flex items-center gap-2.5 text-small text-muted-foreground">
          <Spinner />
          {t("Загружаю и обрабатываю…")}
        </p>
      )}
    </Sheet>
  );
}

interface RowTextProps {
  icon: LucideIcon;
  /**
   * Not just a string: the line with the switch passes an element with an id, by which the switch
   * gets its name.
   */
  title: ReactNode;
  details?: string;
}

/**
 * Returns a fragment, so the icon and the text become direct children of whatever holds them; that
 * parent must be a flex row.
 */
function RowText({ icon: Icon, title, details }: RowTextProps) {
  return (
    <>
      <Icon size={20} className="shrink-0" aria-hidden />
      <span className="min-w-0 flex-1">
        <span className="block text-row font-medium">{title}</span>
        {details && <span className="block text-small text-muted-foreground">{details}</span>}
      </span>
    </>
  );
}

/**
 * Has no `disabled` of its own: inside a disabled fieldset the button counts as disabled, and the
 * `disabled:` style applies as well.
 */
function Row({ isDanger, onClick, ...text }: RowTextProps & { isDanger?: boolean; onClick: () => void }) {
  return (
    <button
      type="button"
      onClick={onClick}
      className={classes(
        "press flex min-h-13 items-center gap-3 rounded-input px-3 py-2 text-left hover:bg-surface-3 active:bg-surface-3 disabled:opacity-50",
        isDanger && "text-destructive",
      )}
    >
      <RowText {...text} />
    </button>
  );
}
