/*
 * Shows the group's picture and, to those who may change it, makes it a button for choosing a new
 * one. The button opens a hidden file input; the chosen file is uploaded, and the address that
 * comes back is written into the group's settings. One busy flag covers both requests and disables
 * the button meanwhile.
 */
import { Camera, Users } from "lucide-react";
import { useRef } from "react";
import { Avatar, isAnimatedMedia, Spinner, useBusy } from "@/components/kit";
import { takeFiles } from "@/platform/files";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { Chat } from "@/server/api/records";
import { configure } from "./changing";

interface GroupPictureProps {
  chat: Chat;
  mayChange: boolean;
}

/**
 * Shared by the plain view and the button, so both have the same size and the same icon when there
 * is no picture.
 */
const Picture = ({ chat: { id, avatar_url } }: { chat: Chat }) =>
  avatar_url ? (
    <Avatar id={id} avatarUrl={avatar_url} className="size-18" />
  ) : (
    <span className="grid size-18 place-items-center rounded-avatar bg-surface-4">
      <Users size={30} aria-hidden />
    </span>
  );

export function GroupPicture({ chat, mayChange }: GroupPictureProps) {
  const t = useT();
  const chooser = useRef<HTMLInputElement>(null);
  const [isBusy, run] = useBusy();
  if (!mayChange) return <Picture chat={chat} />;

  const upload = (file: File) =>
    run(async () => {
      const { file_url } = isAnimatedMedia(file)
        ? await api.uploadAnimatedAvatar(file)
        : await api.uploadFile(file, null, undefined, true);
      // If the upload throws, this isn't reached and the group keeps its picture.
      await configure(chat.id, { avatarUrl: file_url });
      toast.success(t("Аватар обновлён"));
    }, "Не удалось загрузить аватар");
  return (
    <>
      <input
        ref={chooser}
        type="file"
        hidden
        accept="image/*,video/*"
        onChange={(event) => {
          // Only the first file counts; with none there is nothing to upload.
          const [file] = takeFiles(event);
          if (file) void upload(file);
        }}
      />
      <button
        type="button"
        aria-label={t("Сменить аватар")}
        aria-busy={isBusy || undefined}
        disabled={isBusy}
        onClick={() => chooser.current?.click()}
        className="press relative shrink-0"
      >
        <Picture chat={chat} />
        <span className="lift-1 absolute -right-1 -bottom-1 grid size-7 place-items-center rounded-pill bg-primary text-primary-foreground">
          {isBusy ? <Spinner /> : <Camera size={15} aria-hidden />}
        </span>
      </button>
    </>
  );
}
