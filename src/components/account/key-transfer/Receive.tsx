/*
 * The waiting side of a key transfer: shows a QR, the session code and the check digits of one
 * session while awaitKeys listens for the keys. Their arrival leads to the chats; running out of
 * time or a failure replaces the screen with the reason and a button to begin again. That button
 * asks the parent for a new session, which arrives as a new mount.
 */
import { useEffect, useState } from "react";
import { renderSVG } from "uqr";
import { Button, Spinner } from "@/components/kit";
import { translate, useT } from "@/platform/i18n";
import { navigate } from "@/platform/links";
import { toast } from "@/platform/toast";
import type { SecretChats } from "@/server/secret";
import { Digits } from "./Digits";
import { awaitKeys, type Waiting } from "./receiving";
import { reasonOf } from "./routines";

const QR_PX = 260;

/**
 * The SVG is escaped because a bare "#" in it would cut the data URL short.
 */
const drawQr = (text: string): string =>
  `data:image/svg+xml,${encodeURIComponent(renderSVG(text, { ecc: "M", border: 1 }))}`;

interface ReceiveProps {
  secret: SecretChats;
  waiting: Waiting;
  isBusy: boolean;
  /** Begins anew, with other keys. */
  onAgain: () => void;
}

/** On the device without keys: what the other one must see, until the keys are here. */
export function Receive({ secret, waiting, isBusy, onAgain }: ReceiveProps) {
  const t = useT();
  /** Why nothing comes any more. */
  const [end, setEnd] = useState<string | null>(null);
  // What awaitKeys returns becomes the effect's cleanup, run on leaving or when the session
  // changes. The callbacks use translate instead of t, so the effect needn't depend on t and the
  // waiting isn't restarted by it.
  useEffect(
    () =>
      awaitKeys(secret, waiting, {
        // A count of 0 is a finished transfer, too: it gets a plain message and leaves the page
        // just the same.
        onKeys: (count) => {
          if (count > 0) toast.success(translate("Перенесено секретных чатов: {n}", { n: count }));
          else toast(translate("Ключей для переноса не нашлось"));
          // Replaces the entry, so that going back doesn't return to a used session.
          void navigate("/chat", { replace: true });
        },
        onTimeOver: () => setEnd(translate("Сеанс истёк: ключи не пришли за 10 минут.")),
        // The reason is shown twice: as a toast now, and on the page for as long as it stays open.
        onFailure: (error) => {
          const reason = reasonOf(error, "Сеанс истёк");
          toast.error(reason);
          setEnd(reason);
        },
      }),
    [secret, waiting],
  );
  // Nothing here resets end, so the codes of a dead session don't come back.
  if (end) {
    return (
      <div role="status" className="grid justify-items-center gap-5 py-16 text-center">
        <p className="text-balance">{end}</p>
        <Button disabled={isBusy} onClick={onAgain}>
          {t("Начать заново")}
        </Button>
      </div>
    );
  }
  return (
    <div className="grid justify-items-center gap-6 text-center">
      <p className="text-left text-row">
        {t(
          "На устройстве, где секретные чаты читаются: Конфиденциальность → Перенести секретные чаты → «Отправить ключи». Отсканируйте QR камерой телефона или введите код.",
        )}
      </p>
      {/* cameras look for a light edge, whatever the theme */}
      <span className="rounded-card bg-white p-3">
        <img src={drawQr(waiting.link)} width={QR_PX} height={QR_PX} alt={t("QR для переноса")} />
      </span>
      <div className="grid gap-1">
        <p className="text-small text-muted-foreground">{t("Код сеанса")}</p>
        <Digits>{waiting.code}</Digits>
      </div>
      <div className="grid gap-1">
        <p className="text-small text-muted-foreground">
          {t("Код проверки — должен совпасть на обоих экранах")}
        </p>
        <Digits>{waiting.digits}</Digits>
      </div>
      <p role="status" className="flex items-center gap-2.5 text-muted-foreground">
        <Spinner />
        {t("Ждём ключи…")}
      </p>
    </div>
  );
}
