/*
 * Explains secret chats and asks for a decision, in the same words for the one who starts a chat
 * and the one invited. The component holds no state: mode picks the title, the main button's label
 * and whether declining is possible, while the parent does the work in its callbacks and reports
 * it through busy. CreateSecretChat uses it in a dialog, AcceptCard on a veil over the feed.
 */
import { Check, Lock, type LucideIcon, X } from "lucide-react";
import { Button } from "@/components/kit";
import { useT } from "@/platform/i18n";

interface SecretChatIntroProps {
  /** Whether the user starts the chat or was invited. */
  mode: "create" | "accept";
  /**
   * Put into the title and the text as it is, so the parent has to supply a substitute when the
   * name is missing.
   */
  peerName: string;
  /**
   * Disables every button and replaces the main one's label, in both modes; the parent must set it
   * back after a failure, or no button can be pressed again.
   */
  busy: boolean;
  onConfirm: () => void;
  /**
   * Without it there is no cancel button: AcceptCard passes none, so an invitation can only be
   * accepted or declined there.
   */
  onCancel?: () => void;
  /**
   * Has an effect only in accept mode; with create the button is left out even if this is passed.
   */
  onDecline?: () => void;
}

/**
 * The text of an item is also its key, so the items of one list must differ. The icon is renamed
 * with a capital because JSX takes a lowercase tag for an HTML element.
 */
function List({ title, icon: Icon, look, items }: ListProps) {
  return (
    <section className="grid gap-2">
      <h3 className="font-semibold">{title}</h3>
      <ul className="grid gap-1.5">
        {items.map((item) => (
          <li key={item} className="flex gap-2.5">
            <Icon size={18} className={`mt-0.5 shrink-0 ${look}`} aria-hidden />
            {item}
          </li>
        ))}
      </ul>
    </section>
  );
}

interface ListProps {
  title: string;
  icon: LucideIcon;
  /**
   * Classes for the icons alone, such as their colour; title and text keep the inherited one.
   */
  look: string;
  items: readonly string[];
}

/**
 * What a secret chat is, what works in it and what doesn't, and whether the user wants one. Fills a column that limits
 * its height: the buttons stay in reach while the text scrolls.
 */
export function SecretChatIntro({
  mode,
  peerName: name,
  busy,
  onConfirm,
  onCancel,
  onDecline,
}: SecretChatIntroProps) {
  const t = useT();
  const isNew = mode === "create";
  // A fragment, so the parent itself must be the flex column with a limited height, as the section
  // in Veil and the DialogContent of CreateSecretChat are. There min-h-0 lets the text shrink
  // below its content and scroll, and shrink-0 keeps the footer whole. A wrapper around both would
  // break that unless it were such a column too.
  return (
    <>
      <div className="grid min-h-0 flex-1 gap-5 overflow-y-auto overscroll-contain p-5 text-left text-row wide:p-6">
        <header className="grid justify-items-center gap-3 text-center">
          <span className="grid size-14 place-items-center rounded-pill bg-primary/12 text-primary">
            <Lock size={26} aria-hidden />
          </span>
          <h2 className="text-title font-semibold text-balance">
            {isNew ? t("Секретный чат с {name}", { name }) : t("Секретный чат от {name}", { name })}
          </h2>
        </header>
        <p>
          {t(
            "Сообщения шифруются на вашем устройстве и расшифровываются только на устройстве собеседника. Сервер хранит лишь шифротекст и прочитать его не может. Это отдельный чат — обычная переписка с {name} остаётся как была.",
            { name },
          )}
        </p>
        <List
          title={t("Можно")}
          icon={Check}
          look="text-success"
          items={[
            t("Текст с оформлением, ответы, редактирование и удаление у всех"),
            t("Фото, видео, музыка и файлы до 50 МБ — шифруются на устройстве до отправки"),
            t("Голосовые и кружки"),
            t("Реакции"),
          ]}
        />
        <List
          title={t("Нельзя")}
          icon={X}
          look="text-destructive"
          items={[
            t("Стикеры и звуки"),
            t("Расшифровка голосовых в текст — её делает сервер"),
            t("Пересылать сообщения из чата и в чат"),
            t("Ботов и inline-ботов"),
            t("Читать на другом устройстве без переноса ключа — он делается из меню чата, по QR или коду"),
            t("Вернуть переписку после выхода из аккаунта"),
          ]}
        />
        <p className="text-small text-muted-foreground">
          {t(
            "Сервер видит только, кто с кем переписывается, когда и какого размера файлы. Уведомления приходят без текста. Фото и файлы открываются чуть дольше обычного: сначала они загружаются на устройство. Ключ можно сверить с собеседником в меню чата — «Ключ шифрования».",
          )}
        </p>
      </div>
      <footer className="grid shrink-0 gap-2 border-t border-divider px-5 pt-4 pb-5 wide:px-6">
        <Button disabled={busy} onClick={onConfirm}>
          {busy
            ? t("Создаю ключи…")
            : isNew
              ? t("Понятно, создать секретный чат")
              : t("Принять на этом устройстве")}
        </Button>
        {!isNew && onDecline && (
          <Button variant="secondary" disabled={busy} onClick={onDecline}>
            {t("Отклонить")}
          </Button>
        )}
        {onCancel && (
          <Button variant="ghost" disabled={busy} onClick={onCancel}>
            {t("Отмена")}
          </Button>
        )}
      </footer>
    </>
  );
}
