import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { onRovChange, stopRov } from "@/stores/notify";

const TOAST_MS = 60_000;
const TOAST_ID = "rov";

/** Shows who roars at the user for as long as it lasts; undone, the phone is still. */
export function showRoars(): () => void {
  onRovChange((on, name) => {
    if (!on) {
      toast.dismiss(TOAST_ID);
      return;
    }
    const text = name ? translate("{name} ревёт", { name }) : translate("Собеседник ревёт");
    toast(text, { id: TOAST_ID, duration: TOAST_MS });
  });
  return () => {
    stopRov();
    onRovChange(null);
  };
}
