/*
 * Shows one profile's kept pictures as a full-screen grid, with a viewer over it and a chat picker
 * for sharing. KeptPictures holds the list and talks to the server; the component keeps only the
 * sort order, the id of the open picture and the picture being shared. Loading fills the store,
 * and each change there flows back through useStore to the grid, viewer and footer alike. The
 * owner may delete pictures, while visitors may raise a vibe instead.
 */
import { Download, Heart, Trash2 } from "lucide-react";
import { useEffect, useState } from "react";
import {
  classes,
  FullScreenLayer,
  HeaderIconButton,
  MaskIcon,
  PageHeader,
  restAtFirst,
} from "@/components/kit";
import { ImageViewer, type ViewerAction } from "@/components/media/viewer";
import { ChatPickerSheet } from "@/components/sharing/chat-picker";
import { saveFileToDevice } from "@/platform/files";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { SavedImage } from "@/server/api/records";
import { withMediaUrl } from "@/server/media";
import { useSoftStyle } from "@/stores/theme";
import { KeptPictures } from "./keeping";
import { SavedImageTile } from "./SavedImageTile";

interface SavedGalleryProps {
  profileId: string;
  /** The user's own, where pictures can be removed. */
  own?: boolean;
  /**
   * Replaces the usual heading, both on the page and as the layer's label.
   */
  title?: string;
  onClose: () => void;
  /** How many are left after one was removed. */
  onChanged?: (count: number) => void;
}

/** Ends without a word where the picture can't be had. */
const savePicture = ({ file_url }: SavedImage, name: string): void =>
  withMediaUrl(file_url, (url) => void saveFileToDevice(url, name));

/** The key drops all state for another profile. */
export default function SavedGallery(props: SavedGalleryProps) {
  return <Gallery key={props.profileId} {...props} />;
}

function Gallery({ profileId, own = false, title, onClose, onChanged }: SavedGalleryProps) {
  const t = useT();
  const isSoft = useSoftStyle();
  // The initializer runs once per mount, so the store survives re-renders. It reads profileId and
  // own only then; the key above brings a new store for another profile.
  const [kept] = useState(() => new KeptPictures(profileId, own));
  const items = useStore(kept.items);
  const [isOldestFirst, setOldestFirst] = useState(false);
  const [shownId, setShownId] = useState<string | null>(null);
  const [shared, setShared] = useState<SavedImage | null>(null);

  useEffect(() => {
    // Closing aborts the signal, after which load neither fills the store nor shows an error.
    const request = new AbortController();
    void kept.load(request.signal);
    return () => request.abort();
  }, [kept]);

  // toReversed copies, so the array in the store keeps its order. While items is null, ordered is
  // null too, which the page shows as loading rather than as empty.
  const ordered = items && (isOldestFirst ? items.toReversed() : items);
  // The open picture is looked up by id, not by position: it survives a change of order, shows
  // fresh vibe counts, and the viewer goes away by itself once the picture has left the list.
  const shown = ordered?.find(({ id }) => id === shownId);

  const remove = async (item: SavedImage) => {
    const left = await kept.remove(item.id);
    // Compared with null because 0 is a valid result: removing the last picture must still be
    // reported.
    if (left === null) return;
    onChanged?.(left);
    // the next picture may be open by now
    setShownId((now) => (now === item.id ? null : now));
  };
  const send = async (chatId: string, chat: string) => {
    // The picture comes from state, since the picker passes on only the chat.
    if (!shared) return;
    const { file_url, file_name } = shared;
    try {
      // The message refers to the file by the URL it already has, so nothing is uploaded again. A
      // nameless picture goes out as photo.jpg.
      const file = { file_url, file_name: file_name || "photo.jpg", file_size: 0 };
      await api.sendMessageWithFile({ chat: chatId, file });
      toast.success(t("Отправлено: {title}", { title: chat }));
    } catch (error) {
      // The error ends here as a toast, so the promise given to the picker resolves even when
      // sending failed.
      toastFailure(error, "Не удалось отправить");
    }
  };
  // Built anew for the picture on display, so that both actions work on that one after a swipe.
  const actionsFor = (item: SavedImage): ViewerAction[] => [
    {
      label: t("Скачать"),
      icon: <Download size={19} />,
      onClick: () => savePicture(item, item.file_name || "image"),
    },
    ...(own
      ? [
          {
            label: t("Удалить из сохранёнок"),
            icon: <Trash2 size={19} />,
            danger: true,
            onClick: () => void remove(item),
          },
        ]
      : []),
  ];

  // The viewer speaks in positions and the state in ids, so index and onIndex translate through
  // ordered. With A, B, C loaded and the order reversed, A is at index 2, and moving to index 1
  // stores B's id. The picker stands beside the viewer and has its own state, so closing the
  // viewer doesn't lose the picture being shared.
  return (
    <FullScreenLayer label={title ?? t("Сохранёнки")} onCancel={onClose}>
      <div className="relative flex min-h-0 flex-1 flex-col">
        <PageHeader
          title={title ?? t("Сохранёнки")}
          onBack={onClose}
          right={
            isSoft ? (
              <HeaderIconButton
                label={isOldestFirst ? t("Сначала новые") : t("Сначала старые")}
                onClick={() => setOldestFirst(!isOldestFirst)}
              >
                <MaskIcon name="sort" size={19} className={isOldestFirst ? "-scale-y-100" : undefined} />
              </HeaderIconButton>
            ) : (
              <span className="figures w-10 text-center text-muted-foreground">{items?.length}</span>
            )
          }
        />
        {/* the second half of a double tap would open a picture */}
        <div ref={restAtFirst} className="under-header min-h-0 flex-1 overflow-y-auto">
          {ordered && ordered.length > 0 ? (
            <ul className="grid grid-cols-3 gap-1 p-1 pb-[calc(var(--sab)+4px)] wide:grid-cols-5">
              {ordered.map((item) => (
                <li key={item.id}>
                  <SavedImageTile
                    item={item}
                    onClick={() => setShownId(item.id)}
                    className="aspect-square w-full rounded-[10px]"
                  />
                </li>
              ))}
            </ul>
          ) : (
            <p className="mx-auto max-w-90 px-6 pt-24 text-center text-balance text-muted-foreground">
              {!ordered
                ? t("Загрузка…")
                : own
                  ? t("Пока пусто. Открой фото в чате, тапни по нему и выбери «Добавить в сохранёнки».")
                  : t("Сохранёнок пока нет")}
            </p>
          )}
        </div>
      </div>
      {shown && ordered && (
        <ImageViewer
          items={ordered.map(({ id, file_url, file_name }) => ({
            raw: file_url,
            name: file_name || "image",
            messageId: id,
          }))}
          index={ordered.indexOf(shown)}
          onIndex={(at) => setShownId(ordered[at]!.id)}
          onClose={() => setShownId(null)}
          actions={actionsFor(shown)}
          onDoubleTap={own ? undefined : () => void kept.raiseVibe(shown.id)}
          footer={
            <Footer
              item={shown}
              own={own}
              onVibe={() => void kept.raiseVibe(shown.id)}
              onShare={() => setShared(shown)}
            />
          }
        />
      )}
      <ChatPickerSheet
        open={shared !== null}
        title={t("Отправить фото")}
        text=""
        onClose={() => setShared(null)}
        onPick={send}
        onShareOutside={() => shared && savePicture(shared, shared.file_name || "photo.jpg")}
      />
    </FullScreenLayer>
  );
}

/**
 * The bar under an open picture: a vibe button with its count, and sharing. For the owner the vibe
 * button is disabled and merely tells the count.
 */
function Footer(props: { item: SavedImage; own: boolean; onVibe: () => void; onShare: () => void }) {
  const { own } = props;
  // Both fields may be absent from a record: that reads as not raised and zero.
  const { vibed = false, vibes = 0 } = props.item;
  const t = useT();
  // The owner's case comes first, so vibed never changes the label there.
  const label = own ? t("Вайб за фото: {n}", { n: vibes }) : vibed ? t("Вы подняли вайб") : t("Поднять вайб");
  const look =
    "press touch-area inline-flex h-11 min-w-11 items-center justify-center gap-2 rounded-pill px-3.5 font-semibold";
  // The button stays enabled after a vibe was raised; a further tap ends in raiseVibe, which
  // returns early for a picture already marked. A count of 0 is left out, so only the heart
  // remains.
  return (
    <div className="flex gap-1 rounded-pill bg-black/55 p-1 text-white">
      <button
        type="button"
        aria-label={label}
        title={label}
        aria-pressed={vibed}
        disabled={own}
        onClick={props.onVibe}
        className={classes(look, vibed && "text-[#ff5c78]")}
      >
        <Heart size={21} className={vibed ? "fill-current" : undefined} />
        {vibes > 0 && <span className="figures">{vibes}</span>}
      </button>
      <button
        type="button"
        aria-label={t("Поделиться")}
        title={t("Поделиться")}
        onClick={props.onShare}
        className={look}
      >
        <MaskIcon name="share" size={[17, 20]} />
      </button>
    </div>
  );
}
