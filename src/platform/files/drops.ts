import { Cleanup, listen } from "@/platform/cleanup";

/** Where nobody takes files a browser would open a dropped one in place of the client; gives the undo. */
export function refuseStrayFiles(): () => void {
  const cleanup = new Cleanup();
  for (const type of ["dragover", "drop"]) {
    cleanup.add(
      listen(window, type, (event: DragEvent) => {
        const { dataTransfer, defaultPrevented } = event;
        if (defaultPrevented || !dataTransfer?.types.includes("Files")) return;
        event.preventDefault();
        dataTransfer.dropEffect = "none";
      }),
    );
  }
  return () => cleanup.run();
}
