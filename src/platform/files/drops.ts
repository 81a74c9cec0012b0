import { Cleanup, listen } from "@/platform/cleanup";

/** A browser opens a file that is dropped where no screen takes it, and the client would be gone. Returns the undo. */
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
