import type { RefObject } from "react";
import { DropZone } from "@/components/media/tray";
import { translate } from "@/platform/i18n";
import type { PostDesk } from "./PostDesk";

interface PostDropZoneProps {
  composer: RefObject<HTMLElement | null>;
  desk: PostDesk;
}

/** Takes files that are dropped anywhere on the composer's window into the post. */
export const PostDropZone = ({ composer, desk }: PostDropZoneProps) => (
  <DropZone
    composer={composer}
    title={translate("Отпусти — прикреплю к посту")}
    onFiles={desk.addPostFiles}
  />
);
