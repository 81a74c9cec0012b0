import { Bookmark, Download, Forward } from "lucide-react";
import { useEffect, useState } from "react";
import { isPictureFile } from "@/components/content/attachments";
import type { OverlayProps, WindowState } from "@/components/conversation/state";
import { saveViewedImage } from "@/components/media/saved";
import { ImageViewer, type ViewerItem } from "@/components/media/viewer";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { useBlockedUsers } from "@/stores/blocked";
import { shownRows } from "../doing/reading";
import { saveMedia } from "../doing/saving";

const ICON_PX = 20;

interface PictureItem extends ViewerItem {
  key: string;
  isSent: boolean;
}

/** The chat's pictures as far as it is loaded, in its order. */
function usePictures(state: WindowState): readonly PictureItem[] {
  const { conversation, marks } = state;
  const broken = useStore(marks, ({ brokenImages }) => brokenImages);
  // these are what `shownRows` reads: it is asked again when they change
  useStore(conversation.list);
  useStore(conversation.hidden);
  useBlockedUsers();
  return shownRows(state)
    .filter((row) => isPictureFile(row) && !broken.has(row._key))
    .map(({ _key: key, id, file_url, file_name, delivery }) => ({
      key,
      raw: file_url ?? "",
      name: file_name || "image",
      messageId: id,
      isSent: !delivery,
    }));
}

/** Full screen, from one picture of the chat to the next. */
export default function Pictures({ state, overlay: { key, url }, onClose }: OverlayProps<"pictures">) {
  const t = useT();
  const items = usePictures(state);
  const isSecret = useStore(state.conversation.kind, (kind) => kind === "secret");
  const [shownKey, setShownKey] = useState(key);
  const index = items.findIndex((item) => item.key === shownKey);
  const item = items[index];
  const isGone = item === undefined;
  useEffect(() => {
    if (isGone) onClose();
  }, [isGone, onClose]);
  // the page has the tapped picture already: it isn't downloaded again
  const [local] = useState(() => {
    const opened = items.find((other) => other.key === key);
    return new Map(opened && url ? [[opened.raw, url]] : []);
  });
  if (!item) return null;

  const save = {
    label: t("Скачать"),
    icon: <Download size={ICON_PX} />,
    onClick: () => void saveMedia(item.raw, item.name),
  };
  const others = [
    {
      label: t("Переслать"),
      icon: <Forward size={ICON_PX} />,
      onClick: () => {
        onClose();
        // only the picture on the screen, not its whole album
        state.open({ kind: "forward", keys: [item.key], isAlone: true });
      },
    },
    {
      label: t("Добавить в сохранёнки"),
      icon: <Bookmark size={ICON_PX} />,
      onClick: () => void saveViewedImage(item.messageId),
    },
  ];
  return (
    <ImageViewer
      items={items}
      index={index}
      onIndex={(next) => setShownKey(items[next]?.key ?? shownKey)}
      onClose={onClose}
      localMap={local}
      actions={isSecret || !item.isSent ? [save] : [...others, save]}
    />
  );
}
