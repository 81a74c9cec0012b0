/*
 * Shows the call's sound settings in a popover behind a gear key. The switches don't change their
 * own state: a press calls the store, and the new value comes back through the subscriptions, so a
 * change made elsewhere shows here too. Whether the popover is open lives in a store outside the
 * component, which keeps it open when a change of layout mounts the key anew.
 */
import { Settings2 } from "lucide-react";
import { Popover } from "radix-ui";
import { useEffect, useState } from "react";
import { IconButton } from "@/components/kit";
import { isPhoneApp } from "@/platform/host";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { useBackAction } from "@/platform/viewport";
import {
  autotuneSupported,
  isAutotuneOn,
  onAutotuneChange,
  setNoiseSuppression,
  toggleAutotune,
  useCalls,
} from "@/stores/calls";
import { getMicSettings, onMicSettings } from "@/stores/recorder";
import { BroadcastSetting } from "./broadcast";
import { useCallMedia } from "./media";
import { openSettings, patchOpenSettings } from "./open-settings";
import { usePhase } from "./phase";
import { Setting } from "./Setting";

/** What one may change about one's own sound while one talks. */
export function CallSettings() {
  const t = useT();
  const { state } = usePhase();
  // Read once for the first render; the subscription below brings later changes, and its return
  // value ends it on unmount.
  const [noise, setNoise] = useState(() => getMicSettings().noiseSuppression);
  useEffect(() => onMicSettings(({ noiseSuppression }) => setNoise(noiseSuppression)), []);
  const [isTuned, setTuned] = useState(isAutotuneOn);
  useEffect(() => onAutotuneChange(setTuned), []);
  // Blocks the switch while a change is under way, so a second press can't start another.
  const isTuning = useCalls(({ busy }) => busy.has("autotune"));
  // Without any media this is true: only a microphone known to be missing hides the autotune
  // switch.
  const hasVoice = !useCallMedia()?.micMissing;
  const { isOpen } = useStore(openSettings);
  const setOpen = (next: boolean) => patchOpenSettings({ isOpen: next });
  // While the settings are open, the back action closes them.
  useBackAction(isOpen, () => setOpen(false));
  // phone apps have these settings on the microphone's page
  if (state === "incoming" || isPhoneApp()) return null;
  // This return and the one above come after all hooks, since React needs the same hooks in the
  // same order at each render.
  return (
    <Popover.Root open={isOpen} onOpenChange={setOpen}>
      <Popover.Trigger asChild>
        <IconButton label={t("Настройки звонка")}>
          <Settings2 size={22} />
        </IconButton>
      </Popover.Trigger>
      {/* a press beside the settings closes them, and hangs nothing up */}
      {isOpen && <div className="fixed inset-0 z-10" />}
      <Popover.Content
        align="end"
        sideOffset={8}
        collisionPadding={12}
        className="plate-raised z-10 max-h-[70dvh] w-[min(22rem,calc(100vw-24px))] divided overflow-y-auto rounded-card bg-popover px-4 py-1.5 text-left text-popover-foreground"
      >
        <Setting
          label={t("Шумоподавление")}
          hint={t("Убирает фоновый шум микрофона. Выключите, если голос звучит глухо или нужна музыка")}
          checked={noise}
          onCheckedChange={(isOn) => void setNoiseSuppression(isOn)}
        />
        {autotuneSupported() && hasVoice && state === "active" && (
          <Setting
            label={t("Автотюн")}
            hint={t("Голос по нотам, как у поп-звёзд. Собеседники слышат эффект")}
            checked={isTuned}
            disabled={isTuning}
            onCheckedChange={() => void toggleAutotune()}
          />
        )}
        <BroadcastSetting />
      </Popover.Content>
    </Popover.Root>
  );
}
