import { type ReactNode, type SyntheticEvent, useState } from "react";
import { classes, FullScreenLayer, LoopVideo, videoFromPoster } from "@/components/kit";
import { ImageViewer } from "@/components/media/viewer";
import { useT } from "@/platform/i18n";
import { mediaUrl } from "@/server/api";

interface AvatarZoomProps {
  /** Media reference of the picture; without one there is nothing to look at. */
  url?: string | null;
  name?: string;
  className?: string;
  children: ReactNode;
}

const keep = (event: SyntheticEvent) => event.stopPropagation();
/** React hands the viewer's events on to the screen that opened it, which would act on them. */
const OWN_EVENTS = { onClick: keep, onTouchStart: keep, onTouchMove: keep, onTouchEnd: keep };

/** A person's picture; a tap shows it on the whole screen. */
export function AvatarZoom({ url, name, className, children }: AvatarZoomProps) {
  const t = useT();
  const [isOpen, setOpen] = useState(false);
  if (!url) return children;
  const close = () => setOpen(false);
  const video = videoFromPoster(url);
  return (
    <span {...OWN_EVENTS} className="contents">
      <button
        type="button"
        aria-label={t("Открыть аватар")}
        onClick={() => setOpen(true)}
        className={classes("press shrink-0", className)}
      >
        {children}
      </button>
      {isOpen &&
        (video ? (
          <FullScreenLayer
            label={t("Аватар")}
            level="popover"
            onCancel={close}
            onClick={close}
            className="items-center justify-center bg-black"
          >
            <LoopVideo src={mediaUrl(video)} poster={mediaUrl(url)} className="size-[92vmin]" />
          </FullScreenLayer>
        ) : (
          <ImageViewer
            items={[{ raw: url, name: `${name || "avatar"}.jpg`, messageId: "avatar" }]}
            index={0}
            onIndex={() => {}}
            onClose={close}
            actions={[]}
          />
        ))}
    </span>
  );
}
