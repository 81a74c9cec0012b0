/*
 * Puts the appearance settings together from sections that get no props from it, and asks for the
 * custom themes when it opens. The menu, section and delete animation settings need the whole
 * page, and the rail's place needs a screen that isn't narrow as well.
 */
import { useEffect } from "react";
import { useWholePage } from "@/components/account/profile";
import { SettingsPage } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useNarrowScreen } from "@/platform/viewport";
import { loadCustomThemes } from "@/stores/theme";
import { DeleteAnimationChoice, DeviceOptions, RailPlace, SectionSwitches } from "./options";
import { ThemeLists } from "./ThemeLists";
import { BottomMenuEditor } from "./tabs/BottomMenuEditor";

/** Themes, motion and the places of things: everything about how the client looks. */
export default function ProfileAppearance() {
  const t = useT();
  const isNarrow = useNarrowScreen();
  const isWhole = useWholePage();
  // `void` makes the effect return nothing: React would take a returned promise for a cleanup
  // function.
  useEffect(() => void loadCustomThemes(), []);
  return (
    <SettingsPage title={t("Внешний вид")}>
      <ThemeLists />
      <DeviceOptions />
      {isWhole && (
        <>
          <BottomMenuEditor />
          <SectionSwitches />
          {!isNarrow && <RailPlace />}
          <DeleteAnimationChoice />
        </>
      )}
    </SettingsPage>
  );
}
