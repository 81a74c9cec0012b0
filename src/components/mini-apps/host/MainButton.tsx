import { Button, Spinner } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { MainButtonState } from "./protocol";

/** What the pages' script sends as long as a page has set no text: shown in the user's language. */
const FIRST_TEXT = "Продолжить";

/** The page's own large button, drawn by the client below it. */
export function MainButton({ button, onPress }: { button: MainButtonState; onPress: () => void }) {
  const t = useT();
  const { text, active, progress, color, text_color } = button;
  return (
    <div className="kb-lift shrink-0 border-t border-border bg-background px-3 pt-2 pb-[calc(max(var(--sab),var(--kb-sab,0px))+8px)]">
      <Button
        disabled={!active || progress}
        aria-busy={progress || undefined}
        onClick={onPress}
        // not "background": that could name a picture to load
        style={color ? { backgroundColor: color, color: text_color || "#fff" } : undefined}
        className="min-h-12 w-full"
      >
        {progress && <Spinner />}
        <span className="min-w-0 truncate">{text && text !== FIRST_TEXT ? text : t("Продолжить")}</span>
      </Button>
    </div>
  );
}
