/*
 * Shows a dialog with a preview of the written message and a choice to send it without sound.
 * Dismissing it leaves the message unsent and may give the focus back to the field, while the
 * choice closes it and sends what the composer holds.
 */
import { BellOff, type LucideIcon } from "lucide-react";
import { RichText } from "@/components/content/text";
import { Dialog, DialogContent, DialogTitle } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { ComposerOverlayProps } from "../overlays";
import { sendComposed, writtenText } from "../sending";

/** How the written message may go out besides at once and with a sound. */
export default function SendOptions({ state, overlay, onClose }: ComposerOverlayProps<"send-options">) {
  const t = useT();
  // Read while drawing, without subscribing to the composer. When the text is empty, the preview
  // is left out.
  const { text, entities } = writtenText(state.composer.get());
  // The dialog is open for as long as it is mounted, so a change it reports can only be a wish to
  // close.
  const dismiss = () => {
    onClose();
    if (overlay.refocus) state.field.current?.focus();
  };
  // Doesn't go through `dismiss`, which could focus the field; `refocus: false` asks the same of
  // the sending.
  const sendSilently = () => {
    onClose();
    sendComposed(state, { silent: true, refocus: false });
  };
  return (
    <Dialog open onOpenChange={dismiss}>
      <DialogContent
        data-keep-panel
        withClose={false}
        scrimClassName="z-send-menu"
        className="z-send-menu gap-3 p-3"
      >
        <DialogTitle className="sr-only">{t("Как отправить")}</DialogTitle>
        {text && (
          <p className="on-fill ml-auto line-clamp-6 max-w-80 rounded-bubble rounded-br-bubble-tail bg-bubble-own px-3.5 py-2 text-body whitespace-pre-wrap text-bubble-own-foreground">
            <RichText text={text} entities={entities} seed="send-preview" />
          </p>
        )}
        <Choice
          icon={BellOff}
          label={t("Без звука")}
          hint={t("Уведомление придёт без звука")}
          onPick={sendSilently}
        />
      </DialogContent>
    </Dialog>
  );
}

interface ChoiceProps {
  icon: LucideIcon;
  label: string;
  hint: string;
  onPick: () => void;
}

/**
 * The icon gets a capitalised name because JSX takes a lowercase tag for an HTML element.
 */
function Choice({ icon: Icon, label, hint, onPick }: ChoiceProps) {
  return (
    <button
      type="button"
      onClick={onPick}
      className="press focus-inside flex w-full items-center gap-3 rounded-[14px] px-3 py-2.5 text-left hover:bg-surface-3"
    >
      <Icon size={22} className="shrink-0 text-primary" />
      <span>
        <span className="block text-row font-semibold">{label}</span>
        <span className="block text-small text-muted-foreground">{hint}</span>
      </span>
    </button>
  );
}
