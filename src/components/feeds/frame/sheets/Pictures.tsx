/*
 * Shows the feed's visible picture posts in a full-screen viewer, starting from the tapped one.
 * The list is rebuilt on each render from what the reader may see, while the current picture is
 * remembered by its post's key.
 */
import { Bookmark, Download } from "lucide-react";
import { useState } from "react";
import { isPictureFile } from "@/components/content/attachments";
import { saveViewedImage } from "@/components/media/saved";
import { ImageViewer } from "@/components/media/viewer";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { cachedMediaUrl, signedMediaUrl } from "@/server/media";
import type { FeedState } from "../state";

const ICON_PX = 20;

/** Opens a new window, which browsers allow only right after the tap: a known address is used at once. */
function openPicture(raw: string): void {
  const show = (url: string) => void window.open(url, "_blank", "noopener");
  const known = cachedMediaUrl(raw);
  // An address that has to be signed first opens later, when the browser may refuse the window; a
  // failed request opens nothing.
  if (known) show(known);
  else signedMediaUrl(raw).then(show, () => {});
}

/** Full screen, from one picture of the feed to the next. */
export function Pictures({
  state: { shown, feed },
  postKey,
  onClose,
}: {
  state: FeedState;
  postKey: string;
  onClose: () => void;
}) {
  const t = useT();
  // A key and not an index: older posts loaded in front would shift every index.
  const [shownKey, setShownKey] = useState(postKey);
  // Both results are dropped: the calls are there to render again when the visible groups or the
  // rows themselves change.
  useStore(shown);
  useStore(feed.posts.list);
  const items = shown
    .posts()
    .filter(isPictureFile)
    .map(({ _key: key, id, file_url, file_name }) => ({
      key,
      raw: file_url ?? "",
      name: file_name || "image",
      messageId: id,
    }));
  // If the current picture has gone, `findIndex` gives -1 and the viewer falls back to the first
  // one.
  const index = Math.max(
    0,
    items.findIndex(({ key }) => key === shownKey),
  );
  const item = items[index];
  if (!item) return null;
  return (
    <ImageViewer
      items={items}
      index={index}
      onIndex={(next) => setShownKey(items[next]?.key ?? shownKey)}
      onClose={onClose}
      actions={[
        {
          label: t("Добавить в сохранёнки"),
          icon: <Bookmark size={ICON_PX} />,
          onClick: () => void saveViewedImage(item.messageId),
        },
        { label: t("Скачать"), icon: <Download size={ICON_PX} />, onClick: () => openPicture(item.raw) },
      ]}
    />
  );
}
