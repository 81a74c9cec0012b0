import { ArrowLeft } from "lucide-react";
import { type ReactNode, useState } from "react";
import { useT } from "@/platform/i18n";
import { useSoftStyle } from "@/stores/theme";
import { classes } from "./classes";
import { useGlassHeaderHeight } from "./glass-header";
import { HeaderIconButton } from "./HeaderButton";
import { MaskIcon } from "./MaskIcon";

/** The way back in the current look; one step back in the history unless told otherwise. */
export function BackButton({
  onBack = () => history.back(),
  label,
}: {
  onBack?: () => void;
  /** Where it leads, when that isn't one step back. */
  label?: string;
}) {
  const t = useT();
  const name = label ?? t("Назад");
  const isSoft = useSoftStyle();
  return (
    <HeaderIconButton label={name} onClick={onBack}>
      {isSoft ? <MaskIcon name="back" size={[7, 13]} /> : <ArrowLeft size={24} />}
    </HeaderIconButton>
  );
}

export interface PageHeaderProps {
  /** A long text is a size smaller on a phone, which would cut it. */
  title: ReactNode;
  onBack?: () => void;
  /** In place of the back button. */
  left?: ReactNode;
  /** May still be missing, as "false" too: the title keeps its place. */
  right?: ReactNode;
  /** The title has little room: several buttons stand beside it, or it is long and no plain text. */
  isCrowded?: boolean;
}

const LONG_TITLE = 18;

/** With large text the title moves to a line below the buttons, in "tight" headers sooner. */
const OWN_LINE = {
  usual: {
    row: "@max-[15rem]:flex-wrap",
    title:
      "@max-[15rem]:order-last @max-[15rem]:max-w-full @max-[15rem]:basis-full @max-[15rem]:text-center @max-[15rem]:whitespace-normal",
  },
  tight: {
    row: "@max-[19rem]:flex-wrap",
    title:
      "@max-[19rem]:order-last @max-[19rem]:max-w-full @max-[19rem]:basis-full @max-[19rem]:text-center @max-[19rem]:whitespace-normal",
  },
};
const SHORT_TITLE = 12;

/**
 * The header of a page. In the soft look it is glass over the page's top: its parent is "relative" and holds the
 * scroll area, which carries "under-header". In the others it takes its own room.
 */
export function PageHeader({ title, onBack, left, right, isCrowded = false }: PageHeaderProps) {
  const isSoft = useSoftStyle();
  const [header, setHeader] = useState<HTMLElement | null>(null);
  useGlassHeaderHeight(header, isSoft);
  const isLong = typeof title === "string" && title.length > LONG_TITLE;
  const size = isLong ? "text-row wide:text-title" : "text-title";
  const isTight = isCrowded || (typeof title === "string" && title.length > SHORT_TITLE);
  const ownLine = isTight ? OWN_LINE.tight : OWN_LINE.usual;
  const start = left ?? <BackButton onBack={onBack} />;

  if (isSoft) {
    return (
      <header ref={setHeader} className="@container bar-top absolute inset-x-0 top-0 z-10 pt-(--sat)">
        <div className={classes("flex min-h-[62px] items-center gap-2 px-4 pt-[19px] pb-3", ownLine.row)}>
          {/* both sides are equally wide where there is room: the title stands in the middle */}
          <div className="flex flex-1 items-center">{start}</div>
          <h1 className={classes("max-w-[56vw] truncate font-semibold", size, ownLine.title)}>{title}</h1>
          {/* a larger button takes no more height: titles stand at the same place from page to page */}
          <div className="-my-[4.5px] flex flex-1 items-center justify-end">{right}</div>
        </div>
      </header>
    );
  }
  return (
    <header className="relative z-10 shrink-0 border-b border-border bg-background pt-(--sat)">
      <div className="flex min-h-14 items-center gap-2 px-2">
        {start}
        <h1 className={classes("min-w-0 flex-1 truncate text-center font-semibold", size)}>{title}</h1>
        {right || <span className="w-10" />}
      </div>
    </header>
  );
}
