/*
 * Shows a preview of a channel's post and asks whether it suits all ages before it is reposted to
 * the Wall. Confirming hands the post and that answer to the store; closing the sheet sends
 * nothing.
 */
import { useState } from "react";
import { Button, CheckBox, Sheet } from "@/components/kit";
import { translate } from "@/platform/i18n";
import { plainTextPreview } from "@/platform/markup";
import type { Post } from "@/server/api/records";
import { repostToWall } from "@/stores/feeds";

export interface RepostToWallSheetProps {
  channelId: string;
  post: Post;
  onClose: () => void;
}

/** Asks once more before a channel's post goes to everybody. */
export default function RepostToWallSheet({ channelId, post, onClose }: RepostToWallSheetProps) {
  // Starts unticked, so a post is marked as suitable only by the user's own act.
  const [isWallSafe, setWallSafe] = useState(false);
  return (
    <Sheet title={translate("Опубликовать на Стене")} icon="navWall" onClose={onClose}>
      {post.content && (
        <p className="line-clamp-3 border-l-2 border-primary pl-3 text-row break-words">
          {plainTextPreview(post.content, post.entities)}
        </p>
      )}
      <CheckBox checked={isWallSafe} onCheckedChange={setWallSafe}>
        <b className="font-semibold">{translate("Контент 4+")}</b>{" "}
        {translate("— без мата и материалов для взрослых")}
      </CheckBox>
      <p className="text-small text-muted-foreground">
        {translate("Читатели по тапу на отправителя попадут в ваш канал и смогут подписаться.")}
      </p>
      <Button
        onClick={() => {
          // Closes at once without awaiting the repost, so nothing in this sheet reports how it
          // ended.
          onClose();
          repostToWall(channelId, post, isWallSafe);
        }}
      >
        {translate("На Стену")}
      </Button>
    </Sheet>
  );
}
