/*
 * What every client of the service must have in common. With another value here this client could no longer
 * read its partners' messages, nor compare keys with them.
 */

export const CHAT_KEY_LABEL = "velkox-secret-v1";
export const TRANSFER_KEY_LABEL = "velkox-keytransfer-v1";

/** The 64 signs of a key comparison: single code points that are drawn as pictures everywhere by themselves. */
export const VERIFICATION_EMOJI: readonly string[] = [
  ..."🐶🐱🐭🐰🐴🐼🐯🐮",
  ..."🐷🐸🐵🐔🐧🐢🐙🐳",
  ..."🐝🐘🐌🐍🌵🌻🍄🌙",
  ..."🔥🌈🍎🍌🍇🍉🍓🍍",
  ..."🍋🌽🍕🍔🍩🎂🍦☕",
  ..."⚽🏀🎈🎁🎸🎹🎺🎲",
  ..."🚗🚲🚂🚀⛵🚁🏠⏰",
  ..."🔑🔔🔨📷💡👑💎🎩",
];
