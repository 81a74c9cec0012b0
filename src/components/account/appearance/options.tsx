/*
 * Shows the settings cards for theme sync, motion, screen changes, visible sections, the rail and
 * the delete animation. Values that have a hook, such as the sync switch, are read from it on each
 * render, and the card keeps no copy of them. The boot, screen change and delete animations are
 * read once with a plain getter into local state, so their handlers must write the setting and the
 * state together. The rows for the boot and for screen changes depend on the motion switch in the
 * same card and unmount when it goes off.
 */
import { useState } from "react";
import { SettingsCard, SettingsChoice, SettingsLabel, SettingsSwitch } from "@/components/kit";
import {
  DELETE_ANIMATION_LABELS,
  type DeleteAnimation,
  getDeleteAnimation,
  setDeleteAnimation,
} from "@/components/media/vanishing";
import {
  RAIL_POSITION_LABELS,
  RAIL_POSITIONS,
  type RailPosition,
  setRailPosition,
  useRailPosition,
} from "@/components/shell/nav";
import { desktopBridge, isPhoneApp } from "@/platform/host";
import { useT } from "@/platform/i18n";
import {
  getNavAnimation,
  NAV_ANIMATION_LABELS,
  NAV_ANIMATIONS,
  type NavAnimation,
  setMotionEnabled,
  setNavAnimation,
  TRIAL_NAV_ANIMATIONS,
  useMotionEnabled,
  usePrefersReducedMotion,
} from "@/platform/motion";
import { readStored, writeStored } from "@/platform/storage";
import { toast } from "@/platform/toast";
import { useNarrowScreen } from "@/platform/viewport";
import { useOwnProfile } from "@/stores/profile";
import { type Section, setSectionVisible, useSections } from "@/stores/settings";
import { setThemeSync, useThemeSync } from "@/stores/theme";

/**
 * The two conditional rows are independent of each other: a wide desktop app gets only the boot
 * row, a narrow browser window only the screen changes, a narrow phone app both. Nobody sees
 * either while motion is off.
 */
export function DeviceOptions() {
  const t = useT();
  const isSynced = useThemeSync();
  const isMotionOn = useMotionEnabled();
  // The system's preference changes only the hints here. The switch goes on showing the user's own
  // choice, so that choice can still be seen and changed.
  const isSystemStill = usePrefersReducedMotion();
  const isNarrow = useNarrowScreen();
  return (
    <>
      <SettingsLabel>{t("На этом устройстве")}</SettingsLabel>
      <SettingsCard>
        <SettingsSwitch
          label={t("Одна тема на всех устройствах")}
          hint={
            isSynced
              ? t("Сменили тему здесь — сменится и на остальных")
              : t("Выключено: у этого устройства своя тема, смены на других его не трогают")
          }
          checked={isSynced}
          onCheckedChange={setThemeSync}
        />
        <SettingsSwitch
          label={t("Анимации и эффекты")}
          hint={
            isSystemStill
              ? t("В системе включено «Уменьшить движение» — без анимаций")
              : isMotionOn
                ? t("Эффекты сообщений и действий, переходы между экранами, удаление")
                : t("Выключено: всё появляется сразу, без движения и эффектов")
          }
          checked={isMotionOn}
          onCheckedChange={setMotionEnabled}
        />
        {isMotionOn && (isPhoneApp() || desktopBridge()) && <BootAnimation />}
        {isMotionOn && isNarrow && <ScreenChanges isSystemStill={isSystemStill} />}
      </SettingsCard>
    </>
  );
}

/** Read by the boot splash. */
const BOOT_ANIMATION_KEY = "velk:boot-anim";

/**
 * Being mounted only while motion is on, it reads storage afresh each time the motion switch comes
 * back on.
 */
function BootAnimation() {
  const t = useT();
  // Anything but "0" counts as on, so a device that has stored nothing yet plays the animation.
  const [isOn, setOn] = useState(() => readStored(BOOT_ANIMATION_KEY) !== "0");
  const change = (next: boolean) => {
    // The values must stay "1" and "0": the initial state above compares with "0", and the boot
    // splash reads the same key.
    writeStored(BOOT_ANIMATION_KEY, next ? "1" : "0", "device");
    setOn(next);
  };
  return (
    <SettingsSwitch
      label={t("Анимация при запуске")}
      hint={t("Логотип при открытии приложения")}
      checked={isOn}
      onCheckedChange={change}
    />
  );
}

/**
 * Offers the ordinary animations to everybody and the trial ones to admins and to those who
 * already use one.
 */
function ScreenChanges({ isSystemStill }: { isSystemStill: boolean }) {
  const t = useT();
  // Without a loaded profile this is false, so an admin may see the trial ones appear a moment
  // later.
  const isAdmin = useOwnProfile()?.is_admin === true;
  // The getter is passed, not called: React runs it once, on mount, and afterwards `chosen`
  // changes only through `onChoose`.
  const [chosen, setChosen] = useState(getNavAnimation);
  // users whose animation is on trial see all trial ones, until they choose an ordinary one
  const seesTrials = isAdmin || TRIAL_NAV_ANIMATIONS.has(chosen);
  // Filters and translates in one pass: an empty array drops an animation, a single pair keeps it.
  // Order follows NAV_ANIMATIONS, so trial ones stay among the others instead of gathering at the
  // end.
  const options = NAV_ANIMATIONS.flatMap((animation): Array<readonly [NavAnimation, string]> => {
    const name = t(NAV_ANIMATION_LABELS[animation]);
    if (!TRIAL_NAV_ANIMATIONS.has(animation)) return [[animation, name]];
    return seesTrials ? [[animation, `${name} · ${t("проба")}`]] : [];
  });
  return (
    <SettingsChoice
      label={t("Переходы между экранами")}
      hint={
        isSystemStill
          ? t("В системе включено «Уменьшить движение» — переходы без анимации")
          : chosen === "slide"
            ? t("Назад — свайпом от левого края")
            : t("На слабом телефоне — «Без анимации»: экраны меняются сразу")
      }
      value={chosen}
      options={options}
      onChoose={(animation) => {
        // Local state has to follow the stored one, as it drives the marked option, the hint and
        // `seesTrials`. When a user who is no admin moves from a trial animation to an ordinary
        // one, this render takes the trial ones off the list.
        setNavAnimation(animation);
        setChosen(animation);
      }}
    />
  );
}

export function SectionSwitches() {
  const t = useT();
  const sections = useSections();
  // Takes the section first and gives back the handler for its switch. No state is set here: the
  // switch shows what `useSections` says, whether saving worked or not.
  const change = (section: Section) => async (isVisible: boolean) => {
    if (!(await setSectionVisible(section, isVisible))) toast.error(t("Не удалось сохранить"));
  };
  return (
    <>
      <SettingsLabel>{t("Разделы")}</SettingsLabel>
      <SettingsCard>
        <SettingsSwitch
          label={t("Стена")}
          hint={t("Общая лента: вкладка внизу и строка в списке чатов")}
          checked={sections.wall}
          onCheckedChange={change("wall")}
        />
        <SettingsSwitch
          label={t("Долгий ящик")}
          hint={t("Идеи и предложения разработчику — строка в списке чатов")}
          checked={sections.ideabox}
          onCheckedChange={change("ideabox")}
        />
      </SettingsCard>
    </>
  );
}

/** For wide screens, which have a rail. */
export function RailPlace() {
  const t = useT();
  // Comes from the hook, so choosing a place needs no local state beside `setRailPosition`.
  const position = useRailPosition();
  return (
    <>
      <SettingsLabel>{t("Компьютер")}</SettingsLabel>
      <SettingsCard>
        <SettingsChoice<RailPosition>
          label={t("Положение меню")}
          hint={t("Панель разделов у левого края: сверху, по центру или снизу")}
          value={position}
          options={RAIL_POSITIONS.map((place) => [place, t(RAIL_POSITION_LABELS[place])])}
          onChoose={setRailPosition}
        />
      </SettingsCard>
    </>
  );
}

/**
 * "random" is no key of the label table, so it is put before the effects by hand and widens the
 * type of the choice.
 */
export function DeleteAnimationChoice() {
  const t = useT();
  const [chosen, setChosen] = useState(getDeleteAnimation);
  // Object.entries types its keys as plain strings; the cast brings the names back. A new effect
  // in the label table shows up here by itself.
  const effects = Object.entries(DELETE_ANIMATION_LABELS) as Array<[DeleteAnimation, string]>;
  return (
    <>
      <SettingsLabel>{t("Анимация удаления")}</SettingsLabel>
      <SettingsCard>
        <SettingsChoice<DeleteAnimation | "random">
          label={t("Вариант")}
          hint={t("Временная настройка: чтобы посмотреть каждую анимацию по очереди")}
          value={chosen}
          options={[["random", t("Случайно")], ...effects.map(([name, label]) => [name, t(label)] as const)]}
          onChoose={(animation) => {
            // Stored first, then mirrored: `chosen` was read once on mount and would otherwise
            // keep marking the old option.
            setDeleteAnimation(animation);
            setChosen(animation);
          }}
        />
      </SettingsCard>
    </>
  );
}
