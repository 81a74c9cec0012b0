import { Brush } from "lucide-react";
import { useEffect, useState } from "react";
import { classes, Dialog, DialogContent, DialogTitle, Spinner } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api, mediaUrl } from "@/server/api";
import { CHECKERBOARD } from "./checkerboard";
import { GraffitiEditor } from "./GraffitiEditor";

/** A drawing as it is kept: a sticker in a pack of its author's own. */
export interface Graffiti {
  id: string;
  pack: string;
  file_url: string;
}

export interface GraffitiSheetProps {
  onPick: (sticker: Graffiti) => void;
  onClose: () => void;
  /** Begins with a new drawing and shows no list. */
  draw?: boolean;
}

export default function GraffitiSheet({ onPick, onClose, draw = false }: GraffitiSheetProps) {
  const t = useT();
  const [isDrawing, setDrawing] = useState(draw);
  const [isSaving, setSaving] = useState(false);

  const save = async (image: File) => {
    setSaving(true);
    try {
      // stays busy when it went well: the caller closes the sheet
      onPick((await api.saveGraffiti(image)) as Graffiti);
    } catch (error) {
      setSaving(false);
      toast.error((error instanceof Error && error.message) || t("Не удалось сохранить граффити"));
    }
  };
  return (
    <>
      {!draw && <OwnGraffiti onPick={onPick} onClose={onClose} onDraw={() => setDrawing(true)} />}
      {isDrawing && (
        <GraffitiEditor
          busy={isSaving}
          onDone={(image) => void save(image)}
          onCancel={() => (draw ? onClose() : setDrawing(false))}
        />
      )}
    </>
  );
}

const TILE = "press focus-inside grid aspect-square place-items-center overflow-hidden rounded-[14px]";

function OwnGraffiti(props: {
  onPick: (sticker: Graffiti) => void;
  onClose: () => void;
  onDraw: () => void;
}) {
  const t = useT();
  const [own, setOwn] = useState<Graffiti[] | null>(null);
  useEffect(() => {
    let isWanted = true;
    api
      .myGraffiti()
      .catch(() => [])
      .then((stickers) => isWanted && setOwn(stickers as Graffiti[]));
    return () => {
      isWanted = false;
    };
  }, []);
  return (
    <Dialog open onOpenChange={props.onClose}>
      <DialogContent
        scrimClassName="z-viewer bg-black/60"
        className="z-viewer gap-4 wide:max-w-[440px]"
        style={{ maxHeight: "75dvh" }}
      >
        <DialogTitle className="flex items-center gap-2.5">
          <Brush size={20} aria-hidden />
          {t("Граффити")}
        </DialogTitle>
        <div className="grid grid-cols-4 gap-2">
          <button
            type="button"
            onClick={props.onDraw}
            className={classes(
              TILE,
              "content-center gap-1.5 border-2 border-dashed border-primary text-primary",
            )}
          >
            <Brush size={22} aria-hidden />
            <span className="text-tiny font-medium">{t("Нарисовать")}</span>
          </button>
          {own?.map((sticker) => (
            <button
              key={sticker.id}
              type="button"
              aria-label={t("Граффити")}
              onClick={() => props.onPick(sticker)}
              className={classes(TILE, CHECKERBOARD)}
            >
              <img
                src={mediaUrl(sticker.file_url)}
                alt=""
                loading="lazy"
                draggable={false}
                className="size-full object-contain p-1.5"
              />
            </button>
          ))}
        </div>
        {!own && <Spinner className="mx-auto text-primary" />}
        {own?.length === 0 && (
          <p className="px-4 pb-2 text-center text-small text-balance text-muted-foreground">
            {t("Здесь появятся ваши рисунки — их можно будет отправить снова.")}
          </p>
        )}
      </DialogContent>
    </Dialog>
  );
}
