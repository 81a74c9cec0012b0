/*
 * Lists the sessions of the account and lets the user end one other session or all others at once.
 * One state value holds either the list or the word "loading" or "failed", and what the page shows
 * is derived from it at each render: this device, the other devices, the status line and whether
 * the wide button is there. Both ways of ending ask first and then mark what is running in a
 * second state, which disables the matching button. Ending one session takes its row out locally,
 * while ending all others fetches the list again.
 */
import { Globe, type LucideIcon, Monitor, Smartphone, Tablet } from "lucide-react";
import { type ReactNode, useCallback, useEffect, useState } from "react";
import {
  askConfirm,
  Button,
  SettingsCard,
  SettingsLabel,
  SettingsNote,
  SettingsPage,
  SettingsRow,
  useIsHere,
  useNextButton,
} from "@/components/kit";
import { useMinute } from "@/platform/dates";
import { translateInContext, useT } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { DeviceSession } from "@/server/api/records";
import { deviceLabel, formatLastSeen } from "./texts";

/**
 * A platform that isn't listed here, such as "web", gets the globe where the row is built.
 */
const ICONS: Record<string, LucideIcon> = {
  ios: Smartphone,
  android: Smartphone,
  desktop: Monitor,
  ipad: Tablet,
};

/** "failed": nobody knows who is signed in, which is something else than nobody. */
type Devices = readonly DeviceSession[] | "loading" | "failed";

/** Where the account is signed in; each session but this one can be ended from here. */
export default function ProfileDevices() {
  const t = useT();
  // The "last seen" texts are worked out from the clock while the rows render, so they are only as
  // fresh as the latest render.
  useMinute();
  const [devices, setDevices] = useState<Devices>("loading");
  /** Whose session is being ended; "all" for all others. */
  const [leaving, setLeaving] = useState<string | null>(null);
  // The place goes on the element around the other devices, and pressedAt takes the index of the
  // row whose button was pressed.
  const { place, pressedAt } = useNextButton(devices);
  const isHere = useIsHere();

  // A failed request ends up in the state instead of being thrown, so callers can await this
  // without a handler of their own. A reply without a list counts as an empty list, not as a
  // failure.
  const load = useCallback(async () => {
    try {
      setDevices((await api.listDevices()).devices ?? []);
    } catch {
      // The toast isn't part of this page and would show up over whatever the user has opened
      // since.
      if (!isHere.current) return;
      setDevices("failed");
      toast.error(t("Не удалось загрузить устройства"));
    }
  }, [t, isHere]);
  // The void keeps the promise from React, which accepts only a cleanup function or nothing from
  // an effect.
  useEffect(() => void load(), [load]);

  const end = async (device: DeviceSession) => {
    const name = deviceLabel(device);
    const question = t("Выйти на устройстве «{name}»? Переписка и кэш там будут стёрты.", { name });
    // A refusal returns before anything is marked as running, so there is nothing to undo.
    if (!(await askConfirm(question, { ok: t("Выйти") }))) return;
    setLeaving(device.device_id);
    try {
      await api.revokeDevice(device.device_id);
      // Filters the list as it is now, not as it was at the press, because it may have changed
      // during the question and the request. The words "loading" and "failed" have no rows and
      // stay.
      setDevices((now) =>
        typeof now === "string" ? now : now.filter(({ device_id }) => device_id !== device.device_id),
      );
      toast.success(translateInContext("devices", "Сеанс завершён"));
    } catch (error) {
      toastFailure(error, "Не получилось");
      // the device may have signed out by itself: the new list shows it
      await load();
    }
    // Reached after success and failure alike. After a failure the button stays disabled until the
    // new list has been asked for.
    setLeaving(null);
  };
  const endOthers = async () => {
    const question = t("Выйти со всех устройств, кроме этого? На них сотрётся кэш переписки.");
    if (!(await askConfirm(question, { ok: t("Выйти везде") }))) return;
    setLeaving("all");
    try {
      const { revoked = 0 } = await api.revokeOtherDevices();
      toast.success(revoked > 0 ? t("Завершено сеансов: {n}", { n: revoked }) : t("Других сеансов не было"));
      // The button is also there after a failed load, when there are no rows to filter; a fetch
      // can bring the list back as well.
      await load();
    } catch (error) {
      toastFailure(error, "Не получилось");
    }
    setLeaving(null);
  };

  // The trim is for an empty version: "1.4" gives "OVK 1.4 · сейчас", an empty one "OVK · сейчас"
  // without a double space.
  const row = (device: DeviceSession, seen: string, trailing: ReactNode) => (
    <SettingsRow
      key={device.device_id}
      icon={ICONS[device.platform] ?? Globe}
      label={deviceLabel(device)}
      hint={`${`OVK ${device.app_version}`.trim()} · ${seen}`}
      trailing={trailing}
    />
  );
  // Both other states are strings, so this one test also tells TypeScript that devices is an array
  // below.
  const isKnown = typeof devices !== "string";
  // Stays undefined when no session is marked as current; the card then explains why instead of
  // showing a row.
  const current = isKnown ? devices.find((device) => device.current) : undefined;
  const others = isKnown ? devices.filter((device) => !device.current) : [];
  return (
    <SettingsPage title={t("Устройства")}>
      {!isKnown && (
        <p role="status" className="py-8 text-center text-row text-muted-foreground">
          {t(devices === "loading" ? "Загрузка…" : "Не удалось загрузить устройства")}
        </p>
      )}
      {isKnown && (
        <>
          <SettingsLabel>{t("Это устройство")}</SettingsLabel>
          <SettingsCard>
            {current ? (
              row(current, t("сейчас"), null)
            ) : (
              <Empty>
                {t(
                  "Вход сделан до появления списка устройств. Выйдите и войдите снова, чтобы оно здесь появилось.",
                )}
              </Empty>
            )}
          </SettingsCard>
          <SettingsLabel>{t("Другие устройства")}</SettingsLabel>
          <div ref={place} tabIndex={-1}>
            <SettingsCard>
              {others.length === 0 && <Empty>{t("Других входов нет.")}</Empty>}
              {others.map((device, index) =>
                row(
                  device,
                  formatLastSeen(device.last_seen),
                  <Button
                    variant="secondary"
                    size="small"
                    disabled={leaving === device.device_id}
                    onClick={() => {
                      // Counts within the others, not within the whole list: with this device
                      // first and two more after it, the last one has index 1. It is noted before
                      // end() runs, as the row is gone afterwards.
                      pressedAt.current = index;
                      void end(device);
                    }}
                  >
                    {t("Выйти")}
                  </Button>,
                ),
              )}
            </SettingsCard>
          </div>
        </>
      )}
      {/* comes with the list, which would else push the button away under a finger */}
      {devices !== "loading" && (
        <Button
          variant="secondary"
          disabled={leaving === "all"}
          onClick={() => void endOthers()}
          className="mt-6 w-full"
        >
          {t("Выйти со всех остальных устройств")}
        </Button>
      )}
      <SettingsNote>
        {t(
          "На отозванном устройстве приложение само выходит и стирает кэш переписки, ключи секретных чатов и файлы. Если оно офлайн — сделает это при следующем запуске.",
        )}
      </SettingsNote>
    </SettingsPage>
  );
}

const Empty = ({ children }: { children: ReactNode }) => (
  <p className="px-4 py-3 text-row text-muted-foreground">{children}</p>
);
