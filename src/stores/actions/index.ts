/** Social actions in words: what somebody did to somebody, as each of their readers says it. */
export { actionPhrase, russianAddresseePhrase, russianSelfPhrase, trailingPreposition } from "./phrases";
export { actionSentence } from "./sentence";
