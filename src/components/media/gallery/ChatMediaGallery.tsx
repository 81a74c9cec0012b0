import { MessageSquareText } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import { BackButton, FullScreenLayer } from "@/components/kit";
import { ImageViewer } from "@/components/media/viewer";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { Message } from "@/server/api/records";
import { ChatMediaRow } from "./ChatMediaRow";
import { ChatMediaTile } from "./ChatMediaTile";
import { ChatMediaVideoViewer } from "./ChatMediaVideoViewer";
import { MediaPages } from "./MediaPages";
import { MediaTabs } from "./MediaTabs";
import { playRows } from "./playing";
import { type ChatMediaTab, emptyTextOf, isGridTab } from "./tabs";
import { groupByMonth } from "./texts";
import { useShownRows } from "./useShownRows";

interface ChatMediaGalleryProps {
  chatId: string;
  /** The chat's or the person's name. */
  title?: string;
  initialTab?: ChatMediaTab;
  onClose: () => void;
  /** The caller closes the gallery and shows the message. */
  onJump: (messageId: string) => void;
}

/** A further page is loaded when less than this is left below. */
const AHEAD_PX = 400;

/** Photos that are loaded before one comes to them in the viewer. */
const PHOTOS_AHEAD = 6;

/** The key drops all state for another chat: late replies would show its media here. */
export default function ChatMediaGallery(props: ChatMediaGalleryProps) {
  return <Gallery key={props.chatId} {...props} />;
}

function Gallery({ chatId, title, initialTab = "photo", onClose, onJump }: ChatMediaGalleryProps) {
  const t = useT();
  const [media] = useState(() => new MediaPages(chatId));
  const { pages, counts, isLoading } = useStore(media.state);
  const [tab, setTab] = useState(initialTab);
  const [photoId, setPhotoId] = useState<string | null>(null);
  const [video, setVideo] = useState<Message | null>(null);
  const list = useRef<HTMLDivElement>(null);
  const rows = useShownRows(pages[tab]?.rows);
  // by its id: photos before it may be deleted meanwhile
  const photoAt = rows?.findIndex(({ id }) => id === photoId) ?? -1;

  useEffect(() => media.show(tab), [media, tab]);

  const fill = () => {
    const { scrollTop = 0, clientHeight = 0, scrollHeight = 0 } = list.current ?? {};
    if (scrollHeight - scrollTop - clientHeight < AHEAD_PX) media.loadMore(tab);
  };
  // a short page may leave nothing to scroll, and no scroll event would load the next one
  // biome-ignore lint/correctness/useExhaustiveDependencies: asked after every page, and when the window grows
  useEffect(() => {
    fill();
    const observer = new ResizeObserver(fill);
    if (list.current) observer.observe(list.current);
    return () => observer.disconnect();
  }, [rows, tab]);

  // turning photos in the viewer doesn't scroll the list, which would load more
  const isNearEnd = photoAt >= 0 && rows !== undefined && photoAt > rows.length - PHOTOS_AHEAD;
  // biome-ignore lint/correctness/useExhaustiveDependencies: asked again after each turn and each page
  useEffect(() => {
    if (isNearEnd) media.loadMore("photo");
  }, [media, isNearEnd, photoAt, rows]);

  const open = (row: Message) => {
    if (tab === "video") setVideo(row);
    else setPhotoId(row.id);
  };
  const jumpToPhoto = () => {
    setPhotoId(null);
    if (photoId) onJump(photoId);
  };

  return (
    <FullScreenLayer label={t("Медиа и файлы")} onCancel={onClose}>
      <header className="grid shrink-0 grid-cols-[1fr_auto_1fr] items-center gap-2 px-4 pt-[calc(var(--sat)+12px)] pb-2">
        <BackButton onBack={onClose} />
        <div className="min-w-0 text-center">
          <h2 className="text-title font-semibold">{t("Медиа и файлы")}</h2>
          {title && <p className="max-w-[60vw] truncate text-small text-muted-foreground">{title}</p>}
        </div>
      </header>
      <MediaTabs
        chosen={tab}
        counts={counts}
        onChoose={(chosen) => {
          setTab(chosen);
          media.show(chosen); // also for the open tab: a tap on it tries again after a failure
        }}
        className="px-4 py-2 wide:justify-center"
      />
      <div
        key={tab}
        ref={list}
        onScroll={fill}
        className="min-h-0 flex-1 overflow-y-auto overscroll-contain pb-(--sab)"
      >
        <div className="mx-auto max-w-240">
          {groupByMonth(rows ?? []).map(({ key, title: month, items }) => (
            <section key={key}>
              <h3 className="bar sticky top-0 z-1 px-4 py-2 text-small font-semibold">{month}</h3>
              {isGridTab(tab) ? (
                <div className="grid grid-cols-3 gap-0.5 wide:grid-cols-5">
                  {items.map((row) => (
                    <ChatMediaTile
                      key={row.id}
                      row={row}
                      isVideo={tab === "video"}
                      onClick={() => open(row)}
                    />
                  ))}
                </div>
              ) : (
                <div className="divided">
                  {items.map((row) => (
                    <ChatMediaRow
                      key={row.id}
                      row={row}
                      tab={tab}
                      onPlay={() => playRows(rows ?? [], row.id, tab, chatId)}
                      onJump={() => onJump(row.id)}
                    />
                  ))}
                </div>
              )}
            </section>
          ))}
          {rows?.length === 0 && !isLoading && (
            <p className="px-6 pt-24 text-center text-muted-foreground">{t(emptyTextOf(tab))}</p>
          )}
          {isLoading && <p className="py-6 text-center text-small text-muted-foreground">{t("Загрузка…")}</p>}
        </div>
      </div>
      {photoAt >= 0 && rows && (
        <ImageViewer
          items={rows.map(({ id, file_url, file_name }) => ({
            raw: file_url ?? "",
            name: file_name || "photo.jpg",
            messageId: id,
          }))}
          index={photoAt}
          onIndex={(at) => setPhotoId(rows[at]?.id ?? null)}
          onClose={() => setPhotoId(null)}
          actions={[
            { label: t("Показать в чате"), icon: <MessageSquareText size={19} />, onClick: jumpToPhoto },
          ]}
        />
      )}
      {video && rows?.includes(video) && (
        <ChatMediaVideoViewer row={video} onClose={() => setVideo(null)} onJump={() => onJump(video.id)} />
      )}
    </FullScreenLayer>
  );
}
