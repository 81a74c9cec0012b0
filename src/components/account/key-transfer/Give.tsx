/*
 * The sending side of a key transfer, in three screens: enter the session code, compare the check
 * digits, read the result. The state decides which one shows: sent first, then receiver, otherwise
 * the form. A link skips the typing by looking its session up on mount, but the keys still wait
 * for the button under the digits. Lookup and sending both go through run, which holds the busy
 * flag and reports failures.
 */
import { useEffect, useState } from "react";
import { CodeInput, isWholeCode } from "@/components/account/email";
import { Button, useIsHere } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { leavePage, navigate } from "@/platform/links";
import { toast } from "@/platform/toast";
import type { SecretChats } from "@/server/secret";
import { Digits } from "./Digits";
import { findReceiver, type Receiver, type Sent, sendKeys } from "./giving";
import { loadTransfers, reasonOf } from "./routines";

interface GiveProps {
  /** The waiting device, when a link has led here, and the key that the link brought. */
  linked?: { id: string; pub: string | undefined };
  /** Only this chat's key goes. */
  chatId: string | null;
}

/** On the device with the keys: finds the other one, compares, sends. */
export function Give({ linked, chatId }: GiveProps) {
  const t = useT();
  const isHere = useIsHere();
  const [code, setCode] = useState("");
  const [isBusy, setBusy] = useState(false);
  // Set once the lookup has succeeded; holds the id and public key that sendKeys seals for.
  const [receiver, setReceiver] = useState<Receiver | null>(null);
  const [sent, setSent] = useState<Sent | null>(null);

  /** One step at a time; says why it failed. */
  const run = async (step: (secret: SecretChats) => Promise<void>, failure: string) => {
    // Covers the loading of the transfer code as well, so the buttons are disabled from the first
    // moment.
    setBusy(true);
    try {
      // May come back empty; then the step is left out without a message and the screen stays as
      // it is.
      const secret = await loadTransfers();
      if (secret) await step(secret);
    } catch (error) {
      // The request can outlast the page, and a message about it would then turn up somewhere
      // else.
      if (isHere.current) toast.error(reasonOf(error, failure));
    } finally {
      setBusy(false);
    }
  };
  // Takes the typed six digits or the id out of a link. With pub given, findReceiver throws if the
  // server's key differs, so no receiver is set and the form stays.
  const find = (codeOrId: string, pub?: string) =>
    run(async (secret) => setReceiver(await findReceiver(secret, codeOrId, pub)), "Сеанс не найден");
  // biome-ignore lint/correctness/useExhaustiveDependencies: looked up once, when the link has led here
  useEffect(() => {
    // A link without a key passes undefined: the session is still found, but isChecked is false
    // and the person's comparison of the digits is the one check.
    if (linked) void find(linked.id, linked.pub);
  }, []);

  // Must come before the receiver's screen, because receiver stays set after the sending.
  if (sent) return <Result sent={sent} isOneChat={chatId !== null} />;
  if (receiver) {
    // Back to an empty form. For a link the address changes too, replacing the entry in the
    // history, so that it no longer names the session just dropped.
    const forget = () => {
      setReceiver(null);
      setCode("");
      if (linked) void navigate("/profile/secret-transfer?give=1", { replace: true });
    };
    // A failure leaves sent at null, so the digits stay on screen and the button can be pressed
    // again.
    const send = async (secret: SecretChats) => setSent(await sendKeys(secret, receiver, chatId));
    return (
      <div className="grid gap-5">
        <p className="text-row">
          {t(
            "Сверьте код проверки с экраном нового устройства. Если он другой — не отправляйте: кто-то подменил сеанс.",
          )}
        </p>
        <Digits>{receiver.digits}</Digits>
        {receiver.isChecked && (
          <p className="text-center text-small text-muted-foreground">
            {t("Ключ пришёл из QR — совпадение проверено автоматически.")}
          </p>
        )}
        <div className="grid gap-2">
          <Button disabled={isBusy} onClick={() => void run(send, "Не удалось отправить ключи")}>
            {t(isBusy ? "Отправляю…" : "Совпадает — отправить ключи")}
          </Button>
          <Button variant="ghost" disabled={isBusy} onClick={forget}>
            {t("Отмена")}
          </Button>
        </div>
      </div>
    );
  }
  return (
    <form
      className="grid gap-5"
      onSubmit={(event) => {
        event.preventDefault();
        // Submitting while a lookup runs or with fewer than six digits does nothing.
        if (!isBusy && isWholeCode(code)) void find(code);
      }}
    >
      <p className="text-row">
        {chatId && `${t("Переносим ключ этого чата.")} `}
        {t(
          "Код сеанса с нового устройства — 6 цифр под его QR. На нём: Конфиденциальность → Перенести секретные чаты → «Получить ключи», или откройте там этот чат.",
        )}
      </p>
      <CodeInput value={code} onCode={setCode} aria-label={t("Код сеанса")} />
      <Button type="submit" disabled={isBusy || !isWholeCode(code)}>
        {t(isBusy ? "Ищу…" : "Найти сеанс")}
      </Button>
    </form>
  );
}

/**
 * For one chat, skipped is 1 minus count: a key that was found gives 1 and 0, a chat without one
 * gives 0 and 1, which shows the refusal along with the explanation. For the whole set both
 * numbers are independent, and both paragraphs may appear.
 */
function Result({ sent: { count, skipped }, isOneChat }: { sent: Sent; isOneChat: boolean }) {
  const t = useT();
  const oneChat = count > 0 ? t("Ключ чата отправлен.") : t("Ключ этого чата отдать нельзя.");
  return (
    <div role="status" className="grid gap-4">
      <p className="text-title font-semibold">
        {isOneChat ? oneChat : t("Отправлено секретных чатов: {n}.", { n: count })}
      </p>
      {skipped > 0 && (
        <p className="text-row">
          {t(
            "Не перенеслись: {n}. Это чаты, созданные до обновления — их ключи устройство отдать не может. Создайте такой чат заново.",
            { n: skipped },
          )}
        </p>
      )}
      {count > 0 && (
        <p className="text-row text-muted-foreground">
          {t(
            "Собеседникам ушло сообщение, что вы добавили устройство. Новое устройство подхватит чаты само.",
          )}
        </p>
      )}
      <Button onClick={leavePage}>{t("Готово")}</Button>
    </div>
  );
}
