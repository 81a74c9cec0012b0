/*
 * Draws the card for a shared pack of sounds, pack of stickers or theme. The link's kind picks an
 * entry of `CONTENT_KINDS`, which supplies the loading, the adding, the success text and the
 * page's path, so that only the cover branches by kind here. Adding marks the loaded card as
 * added, and that swaps the button for a label.
 */
import { AudioLines, Palette, Sticker } from "lucide-react";
import { LinkifiedText } from "@/components/content/text";
import { useBusy } from "@/components/kit";
import { StickerView } from "@/components/stickers/animated";
import { packCoverUrl } from "@/components/stickers/packs";
import { translateInContext, useT } from "@/platform/i18n";
import { navigate } from "@/platform/links";
import { type ContentLinkRef, parseContentLink } from "@/platform/markup";
import { toast } from "@/platform/toast";
import { useAsked } from "@/server/api";
import { useTheme } from "@/stores/theme";
import { CardAction, CardBox, CardLabel, type CardProps, CardSign, PICTURE_BOX } from "./CardBox";
import { CONTENT_KINDS, type ContentCard } from "./content";

const SIGNS = { sound: AudioLines, sticker: Sticker, theme: Palette };

/**
 * Shows the kind's sign while `card` is null, and also for a sticker pack or theme that has no
 * cover.
 */
function Cover({ kind, card }: { kind: ContentLinkRef["kind"]; card: ContentCard | null }) {
  useTheme(); // draws the card anew: a sound pack without a cover gets one in the theme's colours
  const Sign = SIGNS[kind];
  if (card && kind === "sound") {
    // Comes before the general check for a cover, because `packCoverUrl` is asked even when a
    // sound pack has none.
    return <img src={packCoverUrl(card.cover)} alt="" draggable={false} className={PICTURE_BOX} />;
  }
  if (card?.cover) return <StickerView url={card.cover} className={PICTURE_BOX} />;
  return (
    <CardSign>
      <Sign size={22} />
    </CardSign>
  );
}

/** A pack of sounds or stickers, or a theme. */
export function ContentLinkCard({ url, own }: CardProps) {
  const t = useT();
  const link = parseContentLink(url);
  const kind = link && CONTENT_KINDS[link.kind];
  // The key joins kind and id, as in "theme 5", so that equal ids of two kinds stay apart.
  const [loaded, change] = useAsked(link && `${link.kind} ${link.id}`, () => kind!.load(link!.id));
  const [isBusy, run] = useBusy();
  if (!link || !kind) return null;
  if (loaded.state === "missing") return <LinkifiedText text={url} />;
  const card = loaded.state === "ready" ? loaded.value : null;

  const add = () =>
    run(async () => {
      await kind.add(link.id);
      // Runs only once `kind.add` has succeeded; a failure skips both this and the toast, and the
      // button stays.
      change({ added: true });
      toast.success(kind.addedText());
    });
  return (
    <CardBox
      own={own}
      onOpen={() => navigate(kind.path + link.id)}
      picture={<Cover kind={link.kind} card={card} />}
      title={card?.title ?? t("Загрузка…")}
      subtitle={card?.subtitle ?? ""}
    >
      {card?.added && <CardLabel isDone>{t(card.mine ? "Уже у вас" : "Добавлено")}</CardLabel>}
      {card?.isLocked && !card.added && <CardLabel>{t("Пак для взрослых")}</CardLabel>}
      {card && !card.added && !card.isLocked && (
        // with a context: elsewhere the same words are translated for music
        <CardAction onTap={add}>{isBusy ? "…" : translateInContext("card", "Добавить себе")}</CardAction>
      )}
    </CardBox>
  );
}
