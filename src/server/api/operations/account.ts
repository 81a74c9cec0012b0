/*
 * Talks to the server about sign-up, profiles, e-mail, passwords and devices. Most requests are
 * rows that `operations` turns into functions: each builds its request, sends it, and gives the
 * reply or throws an `ApiError`. Signing in and ending other sessions are written by hand around
 * `send`, because their replies bring tokens that must be stored before the caller gets the
 * result.
 */
import { deviceInfo } from "@/platform/device";
import { ApiError, removeTokens, replacingTokens, SIGN_IN_LIMIT_MS, storeTokens } from "@/server/http";
import { DELETE, GET, operations, POST, type Refusal, send } from "../operation";
import type { DeviceSession, PersonHit, ProfileRecord, TokenPair } from "../records";

/**
 * `refusalOf` copies this onto the error, so the caller can read the raw reply even when it isn't
 * JSON.
 */
const withWholeReply = ({ text }: Refusal) => ({ fullResponse: text });

const table = operations({
  register: (username: string, password: string, acceptTerms = false) =>
    POST`/auth/register/`
      .json({ username, password, accept_terms: acceptTerms })
      .gives<Pick<ProfileRecord, "id" | "username">>()
      .or("")
      .tells(withWholeReply),
  listDevices: () =>
    GET`/account/devices/`.gives<{ devices: DeviceSession[] }>().or("Не удалось получить устройства"),
  acceptTerms: () =>
    POST`/account/accept-terms/`
      .gives<Pick<ProfileRecord, "terms_accepted_at">>()
      .or("Не удалось сохранить согласие"),
  // `mayGive` turns a success without JSON into an empty record, so callers must expect any
  // profile field to be missing.
  setEmail: (email: string) =>
    POST`/account/email/`.json({ email }).mayGive<ProfileRecord>().errorOr("Не удалось отправить код"),
  confirmEmail: (code: string) =>
    POST`/account/email/confirm/`.json({ code }).mayGive<ProfileRecord>().errorOr("Не удалось подтвердить"),
  unlinkEmail: () => DELETE`/account/email/`.mayGive<ProfileRecord>().errorOr("Не удалось отвязать"),
  // Resolves with nothing: the caller learns only that the server accepted the request.
  forgotPassword: (login: string) =>
    POST`/auth/password/forgot/`.json({ login }).errorOr("Не удалось отправить код"),
  resetPassword: (login: string, code: string, password: string) =>
    POST`/auth/password/reset/`.json({ login, code, password }).errorOr("Не удалось сменить пароль"),

  // A 404 gives the message `not_found`, whatever the reply says. A path that `safePath` refuses
  // with null ends the same way, without a request.
  getProfileByUsername: (username: string) =>
    GET`/profiles/by-username/${username}/`.gives<ProfileRecord>().on(404, "not_found").or(""),
  searchPeople: (query: string) =>
    GET`/people/search/`
      .ask({ q: query })
      .gives<PersonHit[]>()
      .on(429, "Слишком часто — подождите минуту")
      .or(""),
  searchUsers: (query: string) => GET`/profiles/`.ask({ search: query }).gives<ProfileRecord[]>().or(""),
  // A form body lifts the 20 s limit that other changes have, so a slow upload isn't cut off.
  uploadAvatar: (file: Blob) =>
    POST`/avatar/upload/`
      .form({ file })
      .gives<{ avatar_url: string }>()
      .errorOr("Не удалось загрузить аватар"),
  uploadAnimatedAvatar: (file: Blob) =>
    POST`/avatar/animated/`
      .form({ file })
      .gives<{ file_url: string; file_name?: string }>()
      .errorOr("Не удалось загрузить аватар"),
  uploadCover: (file: Blob) =>
    POST`/cover/upload/`
      .form({ file })
      .gives<{ cover_url: string }>()
      .errorOr("Не удалось загрузить обложку"),
  // No reply fields are named, so this text is shown even if the server explains itself.
  removeCover: () => DELETE`/cover/upload/`.or("Не удалось убрать обложку"),
});

/** The device describes itself if it can; a sign-in doesn't fail for that. */
function describeDevice(): object {
  try {
    return deviceInfo();
  } catch {
    return {};
  }
}

/**
 * Only the calls from the table have `.with(options)`; the two below take no `CallOptions`.
 */
export const account = {
  ...table,

  /** Opens a session on this device and keeps its tokens. */
  async login(username: string, password: string): Promise<TokenPair> {
    const tokens = await send(
      POST`/token/`
        .json({ username, password, ...describeDevice() })
        .gives<TokenPair>()
        .or("")
        .within(SIGN_IN_LIMIT_MS)
        .tells(withWholeReply),
    );
    // a refusal may come as a success
    if (tokens.access && !storeTokens(tokens.access, tokens.refresh)) {
      // Runs before the throw, so that a failed sign-in doesn't leave part of its tokens behind.
      removeTokens();
      throw new ApiError(
        "Браузер не дал запомнить вход: освободите место или разрешите сайту хранить данные",
      );
    }
    // Without `access` nothing was stored: the caller must check for it before treating the user
    // as signed in.
    return tokens;
  },

  /** The server ends this session too and opens a new one for it: the reply brings its tokens. */
  revokeOtherDevices: () =>
    replacingTokens(async () => {
      // The request and the storing share one callback, so `replacingTokens` covers the whole
      // exchange.
      const reply = await send(
        POST`/account/devices/revoke-others/`
          .mayGive<TokenPair & { revoked: number }>()
          .errorOr("Не удалось завершить сеансы"),
      );
      // The reply may be an empty record; the stored tokens are replaced only by a full pair.
      if (reply.access && reply.refresh) storeTokens(reply.access, reply.refresh);
      return reply;
    }),
};
