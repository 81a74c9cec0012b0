/*
 * The page for moving secret chat keys, with the choice between giving and receiving. The address
 * can make that choice in advance: an id in the path or give=1 opens the giving side, receive=1
 * starts a session at once. Otherwise two buttons decide. Receiving first has to open a session,
 * and its result is then handed to the screen that waits for the keys.
 */
import { useEffect, useState } from "react";
import { Navigate, useLocation, useParams } from "react-router";
import { SettingsPage, useIsHere } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { signInPath } from "@/platform/links";
import { toast } from "@/platform/toast";
import { hasAccessToken } from "@/server/http";
import type { SecretChats } from "@/server/secret";
import { Give } from "./Give";
import { keyInLink } from "./giving";
import { Receive } from "./Receive";
import { beginWaiting, type Waiting } from "./receiving";
import { loadTransfers, reasonOf } from "./routines";

/** Two devices of one person, of which one can read the secret chats and the other is to. */
export default function ProfileSecretTransfer() {
  const t = useT();
  const { pathname, search, hash } = useLocation();
  // The fragment goes along because a scanned link carries the other device's key there; without
  // it the automatic comparison would be lost after signing in.
  if (!hasAccessToken()) return <Navigate to={signInPath(pathname + search + hash)} replace />;
  return (
    <SettingsPage title={t("Перенос секретных чатов")}>
      <Steps />
    </SettingsPage>
  );
}

/**
 * Kept apart from the page so that its state and its effect begin only once there is an access
 * token.
 */
function Steps() {
  const { id } = useParams();
  const { search, hash } = useLocation();
  const query = new URLSearchParams(search);
  const isHere = useIsHere();
  // Read from the address on mount alone; a later change of the query doesn't switch sides.
  const [isGiving, setGiving] = useState(id !== undefined || query.get("give") === "1");
  const [isBusy, setBusy] = useState(false);
  // The session and the object that opened it are stored as one value, so the waiting screen never
  // gets one without the other.
  const [receiving, setReceiving] = useState<{ secret: SecretChats; waiting: Waiting } | null>(null);

  const receive = async () => {
    setBusy(true);
    try {
      const secret = await loadTransfers();
      // Stored after the session is open. If opening fails, the former state stays: the choice, or
      // the ended session with its button to start again.
      if (secret) setReceiving({ secret, waiting: await beginWaiting(secret) });
    } catch (error) {
      if (isHere.current) toast.error(reasonOf(error, "Не удалось открыть сеанс"));
    } finally {
      setBusy(false);
    }
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: opened once, when somebody has come for it
  useEffect(() => {
    // Giving wins when the address asks for both.
    if (!isGiving && query.get("receive") === "1") void receive();
  }, []);

  // Checked before receiving: the giving button stays enabled while a session is being opened, and
  // whoever presses it stays on this side even when that session arrives.
  if (isGiving) {
    return (
      <Give linked={id === undefined ? undefined : { id, pub: keyInLink(hash) }} chatId={query.get("chat")} />
    );
  }
  // A new session has another id and so another key: the screen is mounted afresh, which drops the
  // message that the former one had ended.
  if (receiving) {
    return (
      <Receive key={receiving.waiting.id} {...receiving} isBusy={isBusy} onAgain={() => void receive()} />
    );
  }
  return <Pick isBusy={isBusy} onReceive={() => void receive()} onGive={() => setGiving(true)} />;
}

interface PickProps {
  isBusy: boolean;
  onReceive: () => void;
  onGive: () => void;
}

/**
 * Only receiving is disabled while busy, as a second press would open another session.
 */
function Pick({ isBusy, onReceive, onGive }: PickProps) {
  const t = useT();
  const choice = "plate press grid gap-1 p-4 text-left disabled:opacity-50";
  return (
    <div className="grid gap-3">
      <section className="plate grid gap-1 p-4">
        <h2 className="text-row font-semibold">{t("Ключи живут только на устройствах")}</h2>
        <p className="text-small text-muted-foreground">
          {t(
            "Секретный чат читается там, где его создали или приняли. Чтобы продолжить его на другом своём устройстве, ключи переносятся запечатанными: сервер видит только шифротекст, а QR и код нужны лишь для проверки.",
          )}
        </p>
      </section>
      <button type="button" disabled={isBusy} onClick={onReceive} className={choice}>
        <span className="text-row font-semibold text-primary">{t("Получить ключи на это устройство")}</span>
        <span className="text-small text-muted-foreground">
          {t("Это устройство новое. Покажем QR и код, которые нужно открыть там, где чаты уже читаются.")}
        </span>
      </button>
      <button type="button" onClick={onGive} className={choice}>
        <span className="text-row font-semibold text-primary">{t("Отправить ключи с этого устройства")}</span>
        <span className="text-small text-muted-foreground">
          {t(
            "Здесь чаты читаются. Введите код с нового устройства или отсканируйте его QR камерой телефона.",
          )}
        </span>
      </button>
    </div>
  );
}
