import { useState } from "react";
import { Button, CheckBox, Dialog, DialogContent, DialogTitle, MaskIcon } from "@/components/kit";
import { translate } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { Post } from "@/server/api/records";
import { handleWallBanError } from "@/stores/feeds";

export interface RepostToWallSheetProps {
  post: Post;
  onClose: () => void;
}

async function repost({ id }: Post, isWallSafe: boolean): Promise<void> {
  try {
    await api.repostToWall(id, isWallSafe);
    toast.success(translate("Опубликовано на Стене"));
  } catch (error) {
    if (!handleWallBanError(error)) toastFailure(error, "Не получилось");
  }
}

/** Asks once more before a channel's post goes to everybody. */
export default function RepostToWallSheet({ post, onClose }: RepostToWallSheetProps) {
  const [isWallSafe, setWallSafe] = useState(false);
  return (
    <Dialog open onOpenChange={onClose}>
      <DialogContent className="gap-4">
        <DialogTitle className="flex items-center gap-2.5 pr-10">
          <MaskIcon name="navWall" size={22} />
          {translate("Опубликовать на Стене")}
        </DialogTitle>
        {post.content && (
          <p className="line-clamp-3 border-l-2 border-primary pl-3 text-row break-words">{post.content}</p>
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
            onClose();
            void repost(post, isWallSafe);
          }}
        >
          {translate("На Стену")}
        </Button>
      </DialogContent>
    </Dialog>
  );
}
