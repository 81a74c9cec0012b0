import { raise } from "@/platform/events";
import { createStore } from "@/platform/store";
import { api } from "@/server/api";
import type { ProfileRecord } from "@/server/api/records";
import { ownProfile, patchOwnProfile } from "./record";

export type ProfilePicture = "avatar" | "cover";

/** The picture that is being uploaded. Kept here, since the upload goes on when its screen is left. */
export const uploadingPicture = createStore<ProfilePicture | null>(null);

async function take(change: () => Promise<Partial<ProfileRecord>>): Promise<void> {
  const id = ownProfile.get()?.id;
  const fields = await change();
  if (ownProfile.get()?.id !== id) return;
  patchOwnProfile(fields);
  raise("velk:profile-patch", fields);
}

/** Changes the own avatar or cover; fails with the server's reason. */
export async function changePicture(kind: ProfilePicture, file: File): Promise<void> {
  uploadingPicture.set(kind);
  try {
    await take(async () => {
      if (kind === "avatar") return { avatar_url: (await api.uploadAvatar(file)).avatar_url };
      return { cover_url: (await api.uploadCover(file)).cover_url };
    });
  } finally {
    uploadingPicture.set(null);
  }
}

export const removeCover = (): Promise<void> =>
  take(async () => {
    await api.removeCover();
    return { cover_url: null };
  });
