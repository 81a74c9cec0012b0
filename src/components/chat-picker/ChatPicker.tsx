import { lazy, Suspense, useState } from "react";
import type { ChatPickerSheetProps } from "./ChatPickerSheet";

const Sheet = lazy(() => import("./ChatPickerSheet"));

/** The sheet that asks where something is to go; its code comes with the first opening. */
export function ChatPickerSheet(props: ChatPickerSheetProps) {
  const [wasOpen, setWasOpen] = useState(props.open);
  if (props.open && !wasOpen) setWasOpen(true);
  return wasOpen ? (
    <Suspense fallback={null}>
      <Sheet {...props} />
    </Suspense>
  ) : null;
}
