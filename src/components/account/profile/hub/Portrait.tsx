/*
 * Shows cover, avatar, name and status line, and changes both pictures. A button opens a hidden
 * file field, the picked file goes through the cropper, and the result is uploaded with a toast at
 * the end. Animated avatars skip the cropper. The upload in progress is read from a shared store,
 * which disables all picture buttons and replaces the status line, so one picture is changed at a
 * time.
 */
import { Camera, Trash2 } from "lucide-react";
import { type ChangeEvent, useRef, useState } from "react";
import { CachedImage, CachedMediaImage, classes, IconButton, isAnimatedMedia } from "@/components/kit";
import { ImageCropper } from "@/components/media/cropper";
import { AuraAvatar } from "@/components/people/aura";
import { takeFiles } from "@/platform/files";
import { translate, useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toast, toastFailure } from "@/platform/toast";
import { mediaUrl } from "@/server/api";
import type { ProfileRecord } from "@/server/api/records";
import { changePicture, type ProfilePicture, removeCover, uploadingPicture } from "@/stores/profile";
import { useSoftStyle } from "@/stores/theme";
import { firstLine } from "./first-line";

/** What the cropper makes of a picked file. */
const SHAPES = { avatar: { aspect: 1, outWidth: 640 }, cover: { aspect: 3, outWidth: 1200 } };
/**
 * These tables hold untranslated texts by kind of picture, because they are built once at loading;
 * each is translated when it is shown.
 */
const DONE = { avatar: "Аватар обновлён", cover: "Обложка обновлена" };
const FAILED = { avatar: "Не удалось загрузить аватар", cover: "Не удалось загрузить обложку" };
const RUNNING = { avatar: "Загружаем аватар…", cover: "Загружаем обложку…" };

/**
 * Failures end in a toast and aren't passed on, so callers can start this without waiting or
 * catching.
 */
async function upload(kind: ProfilePicture, file: File): Promise<void> {
  try {
    await changePicture(kind, file);
    toast.success(translate(DONE[kind]));
  } catch (error) {
    toastFailure(error, FAILED[kind]);
  }
}

/** Cover, avatar and name as others see them; both pictures are changed here. */
export function Portrait({ profile }: { profile: ProfileRecord | null }) {
  const t = useT();
  const isSoft = useSoftStyle();
  // Holds the kind of picture being uploaded, or null when there is none.
  const running = useStore(uploadingPicture);
  // Set only while the cropper is open: the file to cut, and the kind that decides its shape, 1:1
  // for an avatar and 3:1 for a cover.
  const [picked, setPicked] = useState<{ kind: ProfilePicture; file: File } | null>(null);
  // The file fields are hidden, and the visible buttons click them through these refs.
  const avatarField = useRef<HTMLInputElement>(null);
  const coverField = useRef<HTMLInputElement>(null);
  const { cover_url: cover, username } = profile ?? {};

  // Called with the kind while rendering, it returns the handler for that field.
  const take = (kind: ProfilePicture) => (event: ChangeEvent<HTMLInputElement>) => {
    const [file] = takeFiles(event);
    // The list is empty when no file was picked.
    if (!file) return;
    // cutting would leave one frame of it
    if (kind === "avatar" && isAnimatedMedia(file)) void upload(kind, file);
    else setPicked({ kind, file });
  };
  // Success shows no toast; only a failure is reported.
  const dropCover = () =>
    removeCover().catch((error: unknown) => toastFailure(error, "Не удалось убрать обложку"));
  // The first that applies wins: the running upload, the user's own line, then a hint that none is
  // set. In the soft style the last one is false, which React renders as nothing.
  const status = running ? t(RUNNING[running]) : firstLine(profile) || (!isSoft && t("Статус не указан"));

  return (
    <section aria-label={t("Профиль")} className="grid justify-items-center text-center">
      <div className="plate relative aspect-[3] w-full overflow-hidden">
        {cover ? (
          <CachedImage src={mediaUrl(cover)} className="size-full" />
        ) : (
          <div className="size-full bg-accent-soft" />
        )}
        <div className="absolute top-2.5 right-2.5 flex gap-2">
          {cover && (
            <IconButton
              label={t("Убрать обложку")}
              variant="pill"
              disabled={running !== null}
              onClick={dropCover}
              className="size-[36px]"
            >
              <Trash2 size={17} />
            </IconButton>
          )}
          <IconButton
            label={t(cover ? "Сменить обложку" : "Поставить обложку")}
            variant="pill"
            disabled={running !== null}
            onClick={() => coverField.current?.click()}
            className="size-[36px]"
          >
            <Camera size={17} />
          </IconButton>
        </div>
      </div>
      <button
        type="button"
        aria-label={t("Сменить аватар")}
        disabled={running !== null}
        onClick={() => avatarField.current?.click()}
        className="press relative z-1 -mt-12 disabled:opacity-80"
      >
        <AuraAvatar active={profile?.hide_online !== true} owner={profile} size={isSoft ? 93 : 88}>
          <Picture profile={profile} className={isSoft ? "size-23.25" : "size-22"} />
        </AuraAvatar>
        <span className="lift-1 absolute -right-1 -bottom-1 z-1 grid size-7 place-items-center rounded-pill bg-card text-ink">
          <Camera aria-hidden size={15} />
        </span>
      </button>
      <p className="mt-3 max-w-full text-large font-bold [overflow-wrap:anywhere]">{username ?? "…"}</p>
      <p role="status" className="max-w-full text-row text-muted-foreground [overflow-wrap:anywhere]">
        {status}
      </p>
      <input ref={avatarField} type="file" accept="image/*,video/*" hidden onChange={take("avatar")} />
      <input ref={coverField} type="file" accept="image/*" hidden onChange={take("cover")} />
      {picked && (
        <ImageCropper
          file={picked.file}
          {...SHAPES[picked.kind]}
          onCancel={() => setPicked(null)}
          onDone={(file) => {
            // Closes the cropper before the upload starts. The kind can still be read on the next
            // line, because picked keeps its value within this render's closure.
            setPicked(null);
            void upload(picked.kind, file);
          }}
        />
      )}
    </section>
  );
}

/**
 * Shows the avatar, or the first letter of the name when there is none.
 */
function Picture({ profile, className }: { profile: ProfileRecord | null; className: string }) {
  if (profile?.avatar_url) {
    return (
      <CachedMediaImage
        src={mediaUrl(profile.avatar_url)}
        className={classes("rounded-avatar object-cover", className)}
      />
    );
  }
  // Taking a string apart goes by whole characters, so a name that starts with an emoji gives the
  // emoji and not half of it. The question mark stands in for a missing record as well as for an
  // empty name.
  const [letter = "?"] = profile?.username ?? "";
  return (
    <span
      className={classes(
        "grid place-items-center rounded-avatar bg-surface-4 text-[38px] font-semibold text-foreground",
        className,
      )}
    >
      {letter.toUpperCase()}
    </span>
  );
}
