import { translate } from "@/platform/i18n";
import { type ApiError, api } from "@/server/api";
import { finishWipe } from "@/server/session";

export type AuthMode = "sign-in" | "sign-up";

/** The page's toasts replace one another: only the last one still holds. */
export const AUTH_TOAST = { id: "auth" };

/**
 * What was registered but not signed in to yet: a second sign-up would find the name taken, and a password that was
 * changed in the form since isn't the account's.
 */
let created: { login: string; password: string } | null = null;
/** Whether the sign-up of this login went through is unknown: its answer never came. */
let unanswered: string | null = null;

/** Some refusals come with the status of a success. */
function failIfRefused(reply: object): void {
  if ("error" in reply && reply.error) throw new Error(String(reply.error));
}

/** The server has said no, in contrast to a broken connection or a host in trouble. */
const isJudgement = (error: unknown): boolean =>
  !(error instanceof TypeError) && !((error as ApiError).status! >= 500);

async function signIn(login: string, password: string): Promise<void> {
  failIfRefused(await api.login(login, password));
  created = null;
}

async function signUp(login: string, password: string, acceptsTerms: boolean): Promise<void> {
  if (created?.login !== login) {
    const mayBeOurs = unanswered === login;
    unanswered = login;
    try {
      failIfRefused(await api.register(login, password, acceptsTerms));
    } catch (refusal) {
      if (!isJudgement(refusal)) throw refusal;
      unanswered = null;
      if (!mayBeOurs) throw refusal;
      return signIn(login, password).catch(() => Promise.reject(refusal));
    }
    unanswered = null;
    created = { login, password };
  }
  return signIn(login, created.password);
}

/** Opens a session on this device, after creating the account where that is asked for. */
export async function enterAccount(
  mode: AuthMode,
  login: string,
  password: string,
  acceptsTerms: boolean,
): Promise<void> {
  // nothing of an earlier account may meet the new one
  await finishWipe();
  await (mode === "sign-up" ? signUp(login, password, acceptsTerms) : signIn(login, password));
}

/** The reason in a raw reply: its `detail`, its `error`, or whatever its first field says. */
function readReason(reply: string | undefined): string | undefined {
  try {
    const record: unknown = JSON.parse(reply ?? "");
    if (typeof record !== "object" || record === null) return undefined;
    const { detail, error }: { detail?: unknown; error?: unknown } = record;
    const sayings = [detail, error, Object.values(record)[0]];
    return sayings.map((saying) => (Array.isArray(saying) ? saying[0] : saying)).find(isText);
  } catch {
    return undefined;
  }
}
const isText = (value: unknown): value is string => typeof value === "string" && value !== "";

/** Why it didn't work, in the interface's language. */
export function describeFailure(error: unknown): string {
  const { message, fullResponse } = error as { message?: string; fullResponse?: string };
  return translate(readReason(fullResponse) ?? (message || "Произошла ошибка"));
}
