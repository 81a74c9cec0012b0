import { after } from "@/platform/cleanup";
import { on, raise } from "@/platform/events";
import { translate } from "@/platform/i18n";
import { newUuid } from "@/platform/ids";
import { toast } from "@/platform/toast";
import { inTurn } from "@/platform/turns";
import { firstApi as api } from "@/server/api";
import type { ProfileChanges, ProfileRecord } from "@/server/api/records";
import { isRefusedForGood } from "@/server/http";
import { getUserSocket } from "@/server/socket";
import { noteChange, ownProfile, patchOwnProfile } from "./record";
import { allWaiting, type Field, isNewest, setWaiting, type WaitingChange } from "./waiting";

/** All changes of the profile go out one after another: of two at once the server might keep the older. */
const LINE = "profile";
/** After a failure with the connection up: no reconnect will send the waiting change. */
const RETRY_MS = 30_000;

/** "waiting": it holds here and goes out later, also after a reload. "refused": it has been taken back. */
export type ChangeOutcome = "saved" | "waiting" | "refused";

interface ChangeOptions {
  /** What the server gets where it takes another key than it gives, such as `notify_sound_id`. */
  send?: ProfileChanges;
  /** Raises `velk:profile-patch` as well, when it changes and when it is taken back. */
  tellScreens?: boolean;
}

function show(field: Field, value: unknown, { userId, tellScreens }: WaitingChange): void {
  // signed out meanwhile, perhaps into another account
  if (ownProfile.get()?.id !== userId) return;
  patchOwnProfile({ [field]: value });
  if (tellScreens) raise("velk:profile-patch", { [field]: value });
}

/** Ids of waiting changes that are being sent already. */
const sending = new Set<string>();

function send(field: Field, change: WaitingChange): Promise<ChangeOutcome> {
  sending.add(change.id);
  const attempt = async (): Promise<ChangeOutcome> => {
    if (!isNewest(field, change)) return "waiting"; // the newer one tells all
    try {
      await api.updateProfile(change.userId, change.send);
    } catch (error) {
      if (!isRefusedForGood(error)) {
        retrySoon();
        return "waiting";
      }
      const refused = allWaiting()[field];
      if (refused?.id === change.id) {
        setWaiting(field, undefined);
        show(field, refused.agreed, refused);
      }
      return "refused";
    }
    // a profile read before this change may still be under way: its older value must not count
    noteChange(field);
    const newest = allWaiting()[field];
    if (newest) setWaiting(field, newest.id === change.id ? undefined : { ...newest, agreed: change.value });
    return "saved";
  };
  return inTurn(LINE, attempt).finally(() => sending.delete(change.id));
}

/**
 * Changes one field of the own record: everywhere at once, then on the server, now or as soon as it can be reached.
 * Only what the server refuses is taken back, and only this field; then the caller says so.
 */
export async function changeProfile<Key extends Field>(
  field: Key,
  value: ProfileRecord[Key],
  { send: sent = { [field]: value }, tellScreens = false }: ChangeOptions = {},
): Promise<ChangeOutcome> {
  const user = ownProfile.get();
  if (!user?.id) return "refused";
  const older = allWaiting()[field];
  const change: WaitingChange = {
    id: newUuid(),
    userId: user.id,
    value,
    send: sent,
    agreed: older?.userId === user.id ? older.agreed : user[field],
    tellScreens,
  };
  setWaiting(field, change);
  show(field, value, change);
  return send(field, change);
}

/** `changeProfile` for switches and choices: says so when the server refused and the setting is back as it was. */
export async function changeSetting<Key extends Field>(
  field: Key,
  value: ProfileRecord[Key],
  options?: ChangeOptions,
): Promise<ChangeOutcome> {
  const outcome = await changeProfile(field, value, options);
  if (outcome === "refused") tellRefused();
  return outcome;
}

const tellRefused = () => toast.error(translate("Не удалось сохранить"));

/** Saves a form's fields, all or nothing. Shown only once the server has agreed. Fails with the server's reason. */
export function saveProfile(changes: ProfileChanges): Promise<void> {
  return inTurn(LINE, async () => {
    const { id } = ownProfile.get() ?? (await api.getProfile());
    const reply = await api.updateProfile(id, changes);
    const fields = Object.keys(changes) as Field[];
    // only the sent fields count: the reply's others may be older than the held ones
    const saved = Object.fromEntries(fields.map((field) => [field, reply[field] ?? changes[field]]));
    for (const field of fields) if (allWaiting()[field]) setWaiting(field, undefined);
    if (ownProfile.get()?.id !== id) return;
    patchOwnProfile(saved);
    raise("velk:profile-patch", saved);
  });
}

/** Sends what an earlier attempt or an earlier run couldn't. */
function sendWaiting(): void {
  for (const [field, change] of Object.entries(allWaiting()) as Array<[Field, WaitingChange]>) {
    if (sending.has(change.id)) continue;
    if (change.userId !== ownProfile.get()?.id) continue;
    void send(field, change).then((outcome) => {
      if (outcome === "refused") tellRefused();
    });
  }
}

let isRetryDue = false;

function retrySoon(): void {
  if (isRetryDue || !getUserSocket()?.isConnected()) return;
  isRetryDue = true;
  after(RETRY_MS, () => {
    isRetryDue = false;
    sendWaiting();
  });
}

on("velk:socket-open", sendWaiting);
