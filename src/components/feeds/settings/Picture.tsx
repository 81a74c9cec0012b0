/*
 * Draws the channel's picture, or an icon when there is none, and for those who may change it adds
 * buttons to replace or remove it. Both the tile and the button click one hidden file input, whose
 * choice goes to setPicture; the new picture arrives through the channel prop.
 */
import { Radio } from "lucide-react";
import { useRef } from "react";
import { Button, CachedMediaImage, useBusy } from "@/components/kit";
import { takeFiles } from "@/platform/files";
import { translate } from "@/platform/i18n";
import { mediaUrl } from "@/server/api";
import type { ChannelRecord } from "@/server/api/records";
import type { Feed } from "@/stores/feeds";
import { removePicture, setPicture } from "./changes";

interface PictureProps {
  feed: Feed;
  channel: ChannelRecord;
  mayChange: boolean;
}

/** The channel's picture, also a moving one. */
export function Picture({ feed, channel: { avatar_url }, mayChange }: PictureProps) {
  const chooser = useRef<HTMLInputElement>(null);
  // One busy state covers upload and removal, so neither can be started from here while the other
  // runs.
  const [isBusy, run] = useBusy();
  const tile = "grid size-16 shrink-0 place-items-center overflow-hidden rounded-avatar bg-surface-4";
  const picture = avatar_url ? (
    <CachedMediaImage src={mediaUrl(avatar_url)} alt="" className="size-full object-cover" />
  ) : (
    <Radio size={26} aria-hidden />
  );
  // Others get a plain tile without button or input. The return stands after the hooks, which must
  // run in the same order on every render.
  if (!mayChange) return <span className={tile}>{picture}</span>;
  const choose = () => chooser.current?.click();
  const label = avatar_url ? "Сменить аватар" : "Поставить аватар";
  return (
    <div className="flex flex-wrap items-center gap-3">
      <button
        type="button"
        aria-label={translate("Сменить аватар канала")}
        disabled={isBusy}
        onClick={choose}
        className={`press ${tile}`}
      >
        {picture}
      </button>
      <Button size="small" variant="secondary" disabled={isBusy} onClick={choose}>
        {translate(isBusy ? "Загружаю…" : label)}
      </Button>
      {avatar_url && (
        <Button
          size="small"
          variant="ghost"
          disabled={isBusy}
          onClick={() => void run(() => removePicture(feed))}
          className="text-destructive"
        >
          {translate("Убрать")}
        </Button>
      )}
      <input
        ref={chooser}
        type="file"
        accept="image/*,video/*"
        hidden
        onChange={(event) => {
          const [file] = takeFiles(event);
          // Nothing happens when the chooser gives no file; of several, the first is taken.
          if (file) void run(() => setPicture(feed, file));
        }}
      />
    </div>
  );
}
