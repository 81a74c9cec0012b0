export {
  chatKey,
  fingerprintEmoji,
  hasLocalHalf,
  newKeyPair,
  rememberInvitation,
  rememberPending,
  secretSupported,
} from "./chatKeys";
export { cachedCipherFile, storeCipherFile } from "./fileCache";
export { wipeSecretKeys } from "./keyStore";
export { decryptFile, decryptPayload, encryptFile, encryptPayload } from "./sealing";
export { imageThumb, videoThumb } from "./thumbs";
export {
  exportChatKeys,
  importChatKeys,
  openKeys,
  sealKeys,
  transferCode,
  transferKeyPair,
} from "./transfer";
