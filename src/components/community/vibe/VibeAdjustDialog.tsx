/*
 * Sheet in which points are added to a profile's score or taken from it. What is sent comes from
 * two text fields, which picking a template fills and typing detaches from that template again.
 * Sending can first store the reason as a new template, then posts the change, hands the new score
 * to the owner, shows a toast and closes. The template list is loaded once on mount and afterwards
 * replaced by whatever list the server returns from saving or deleting.
 */
import { Check, Sparkles, X } from "lucide-react";
import { type CSSProperties, useEffect, useRef, useState } from "react";
import {
  Button,
  CheckBox,
  classes,
  IconButton,
  Input,
  SettingsCard,
  Sheet,
  useOwnClose,
} from "@/components/kit";
import { translate, useT } from "@/platform/i18n";
import { cutText } from "@/platform/text";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { VibeReason } from "@/server/api/records";

const LONGEST_REASON = 160;

/**
 * String already writes the minus, so only a gain needs its sign added: 5 gives "+5", -5 gives
 * "-5".
 */
const signed = (points: number): string => (points > 0 ? `+${points}` : String(points));

interface VibeAdjustDialogProps {
  profileId: string;
  username: string;
  onClose: () => void;
  /** Hears the new score. */
  onDone: (vibe: number) => void;
}

/** Adds points to somebody's score or takes some, and says why. */
export default function VibeAdjustDialog({ profileId, username, onClose, onDone }: VibeAdjustDialogProps) {
  const t = useT();
  const close = useOwnClose(onClose);
  // Null means still loading and shows the loading text; an empty array shows no list at all,
  // which is also how a failed load ends.
  const [templates, setTemplates] = useState<readonly VibeReason[] | null>(null);
  // Set only by picking a template. Typing in either field clears it, so the id goes out only with
  // the points and reason that the template filled in.
  const [chosenId, setChosenId] = useState<string | null>(null);
  const [typedPoints, setTypedPoints] = useState("");
  const [typedReason, setTypedReason] = useState("");
  const [isKept, setKept] = useState(false);
  const [isBusy, setBusy] = useState(false);
  // State shows its new value only after a render, so two quick taps could both find isBusy false.
  // The ref changes at once and is what keeps a second request from starting.
  const busy = useRef(false);

  useEffect(() => {
    api.getVibeReasons().then(
      ({ items }) => setTemplates(items ?? []),
      () => setTemplates([]), // one can write without them
    );
  }, []);

  // The field keeps its text and the number is derived on each render: "-5" gives -5, "2.7" gives
  // 2, and an empty field gives NaN.
  const points = Number.parseInt(typedPoints, 10);
  const reason = typedReason.trim();
  // Boolean is false for both NaN and 0, so an empty field and a change of nothing are refused
  // alike.
  const maySend = Boolean(points) && reason !== "";

  const pick = (template: VibeReason) => {
    // Tapping the chosen template again only lets go of it. Its points and reason stay in the
    // fields, to be sent or saved as the user's own text.
    if (template.id === chosenId) {
      setChosenId(null);
      return;
    }
    setChosenId(template.id);
    setTypedPoints(String(template.points));
    setTypedReason(template.name);
    // The check box is hidden while a template is chosen, so an old tick would come back unnoticed
    // once the user starts typing.
    setKept(false);
  };

  // The row leaves only when the server's new list arrives, so a failed deletion has nothing to
  // restore.
  const remove = async ({ id }: VibeReason) => {
    try {
      const { items } = await api.deleteVibeReason(id);
      setTemplates(items ?? []);
      // The choice may have changed while the request ran, so it is compared with the latest value
      // and cleared only if it is still the deleted template.
      setChosenId((chosen) => (chosen === id ? null : chosen));
    } catch (error) {
      toastFailure(error, "Не получилось");
    }
  };

  const send = async () => {
    if (!maySend || busy.current) return;
    busy.current = true;
    setBusy(true);
    try {
      // Saving comes before the adjustment, so a failure here leaves the score untouched and the
      // sheet open.
      if (isKept && !chosenId) {
        const { items } = await api.saveVibeReason({ name: reason, points });
        if (items) setTemplates(items);
        // the reason is saved: if the next request fails, another try must not save it again
        setKept(false);
      }
      const { vibe } = await api.adjustVibe(profileId, {
        points,
        reason,
        template_id: chosenId ?? undefined,
      });
      // A reply without a number leaves the owner's score as it was, and the toast then shows "…"
      // in its place.
      if (typeof vibe === "number") onDone(vibe);
      toast.success(
        translate("{name}: вайб {delta} — уже {n}", {
          name: username,
          delta: signed(points),
          n: vibe ?? "…",
        }),
      );
      // Reached only on success: after an error the sheet stays open with the typed values, ready
      // for another try.
      close();
    } catch (error) {
      toastFailure(error, "Не получилось");
    } finally {
      busy.current = false;
      setBusy(false);
    }
  };

  return (
    <Sheet
      title={t("Вайб: начислить или снять")}
      icon={Sparkles}
      onClose={onClose}
      className="wide:max-w-[440px]"
      style={{ "--sheet-most": "90dvh" } as CSSProperties}
    >
      <p className="text-small text-muted-foreground">
        {t("Запишется в историю вайбометра {name} с причиной; человек получит уведомление.", {
          name: username,
        })}
      </p>
      {templates === null && <p className="text-small text-muted-foreground">{t("Загрузка…")}</p>}
      {templates !== null && templates.length > 0 && (
        <SettingsCard>
          {templates.map((template) => (
            <div key={template.id} className="flex items-center pr-2">
              <button
                type="button"
                aria-pressed={template.id === chosenId}
                onClick={() => pick(template)}
                className="focus-inside flex min-h-12 min-w-0 flex-1 items-center gap-3 px-4 py-2 text-left text-row hover:bg-ink/4 active:bg-ink/8"
              >
                <span className="min-w-0 flex-1 [overflow-wrap:anywhere]">{template.name}</span>
                {template.id === chosenId && (
                  <Check size={18} aria-hidden className="shrink-0 text-primary" />
                )}
                <span
                  className={classes(
                    "figures shrink-0 font-semibold",
                    template.points > 0 ? "text-online" : "text-destructive",
                  )}
                >
                  {signed(template.points)}
                </span>
              </button>
              <IconButton
                label={t("Убрать шаблон")}
                onClick={() => void remove(template)}
                className="text-muted-foreground"
              >
                <X size={17} />
              </IconButton>
            </div>
          ))}
        </SettingsCard>
      )}
      <div className="grid grid-cols-[7rem_minmax(0,1fr)] gap-2">
        {/* no "inputmode": the pad of iPhones would come without a minus sign */}
        <Input
          type="number"
          step={1}
          placeholder={t("Баллы, ±")}
          aria-label={t("Баллы, ±")}
          value={typedPoints}
          onChange={(event) => {
            // An edited number is no longer the template's, so the link is dropped and the offer
            // to save a new template returns.
            setTypedPoints(event.target.value);
            setChosenId(null);
          }}
          className="px-3"
        />
        <Input
          placeholder={t("За что")}
          aria-label={t("За что")}
          value={typedReason}
          onChange={(event) => {
            setTypedReason(cutText(event.target.value, LONGEST_REASON));
            setChosenId(null);
          }}
        />
      </div>
      {!chosenId && (
        <CheckBox checked={isKept} onCheckedChange={setKept} disabled={isBusy}>
          {t("Сохранить как шаблон")}
        </CheckBox>
      )}
      <Button disabled={!maySend || isBusy} onClick={() => void send()}>
        {isBusy
          ? t("Отправляю…")
          : points < 0
            ? t("Снять {n}", { n: -points })
            : t("Начислить {n}", { n: Number.isNaN(points) ? "" : points }).trim()}
      </Button>
    </Sheet>
  );
}
