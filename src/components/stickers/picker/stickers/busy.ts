import { createStore } from "@/platform/store";
import { toastFailure } from "@/platform/toast";

/** Runs one change on the server at a time; buttons that would begin another are disabled by `isBusy`. */
export class Busy {
  readonly isBusy = createStore(false);

  /** True when it worked; else says why not, at least with this text. */
  run = async (act: () => Promise<void>, failure: string): Promise<boolean> => {
    // two quick presses come before anything is drawn
    if (this.isBusy.get()) return false;
    this.isBusy.set(true);
    try {
      await act();
      return true;
    } catch (error) {
      toastFailure(error, failure);
      return false;
    } finally {
      this.isBusy.set(false);
    }
  };
}
