/*
 * Pins the values that key derivation and comparison rest on, so that an accidental edit fails
 * here.
 */
import { expect, test } from "vitest";
import { CHAT_KEY_LABEL, TRANSFER_KEY_LABEL, VERIFICATION_EMOJI } from "./constants";

test("what all clients share never changes", () => {
  expect(CHAT_KEY_LABEL).toBe("velkox-secret-v1");
  expect(TRANSFER_KEY_LABEL).toBe("velkox-keytransfer-v1");
  expect(VERIFICATION_EMOJI.join("")).toBe(
    "🐶🐱🐭🐰🐴🐼🐯🐮🐷🐸🐵🐔🐧🐢🐙🐳🐝🐘🐌🐍🌵🌻🍄🌙🔥🌈🍎🍌🍇🍉🍓🍍" +
      "🍋🌽🍕🍔🍩🎂🍦☕⚽🏀🎈🎁🎸🎹🎺🎲🚗🚲🚂🚀⛵🚁🏠⏰🔑🔔🔨📷💡👑💎🎩",
  );
});

test("the alphabet is 64 different pictures of one code point each", () => {
  // A fingerprint byte is taken modulo 64, so each sign stands for 4 of the 256 values.
  expect(new Set(VERIFICATION_EMOJI).size).toBe(64);
  for (const emoji of VERIFICATION_EMOJI) expect(emoji).toMatch(/^\p{Emoji_Presentation}$/u);
});
