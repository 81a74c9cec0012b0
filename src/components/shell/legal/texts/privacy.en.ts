/*
 * Supplies the English privacy policy as plain data, with the edition date, contact, host and
 * names filled in from the shared constants when the module loads. The viewer maps its sections
 * and paragraphs to elements by index, so their order is also what keeps a reader's place when the
 * language changes. The text follows small conventions: "• " opens a list item, "\n" starts a new
 * line within a paragraph, and curly double quotes enclose labels of the interface. The tests
 * compare all of these with the Russian version, so an edit here usually needs the same edit
 * there.
 */
import { APP_NAME, CONTACT_EMAIL, DATA_CONTROLLER_NAME, LEGAL_EDITION_DATE, WEB_HOST } from "../constants";
import type { LegalDocument } from "./document";

/**
 * Digits are compared paragraph by paragraph: "within 30 days" counts as "30", so a period changed
 * in one language alone fails, and so does a number written as a word. A quoted path is split at "
 * → ": “Profile → Privacy → Devices” gives three labels, each of which must equal the translation
 * of its Russian counterpart. Keep ordinary spaces around the arrow, since the split looks for
 * them; the viewer puts in the non-breaking one when it renders. Headings must differ from each
 * other. The type check at the end covers the shape only, not these rules.
 */
export default {
  title: "Privacy Policy",
  updated: `Last updated: ${LEGAL_EDITION_DATE}`,
  intro: `This policy explains what data ${APP_NAME} stores, what it is needed for and how to delete it. The app has no advertising, no analytics and no outside trackers. We never sell data or share it for advertising.`,
  sections: [
    {
      h: "Who processes your data",
      p: [
        `The data controller is ${DATA_CONTROLLER_NAME.latin}, the developer of ${APP_NAME}. Send requests about your data to ${CONTACT_EMAIL}.`,
      ],
    },
    {
      h: "What we store",
      p: [
        "• Your account: login, password (only as a hash), nickname, bio, avatar and cover. We store neither your phone number nor your contacts.",
        "• Your recovery email, if you added one. We send nothing but one-time codes to it and never show it to other people.",
        "• Your conversations: messages, photos, videos, files, voice messages and their transcripts, reactions, channel posts and comments. Transcripts are made on the service’s own server.",
        "• The packs you created, your saved pictures and the list of people you have blocked.",
        "• The devices you are signed in on: name, type, app version and last activity. They are listed here: “Profile → Privacy → Devices”.",
        "• The device token for notifications, the date you signed up and the time you were last seen. You can hide that time: “Profile → Privacy → Show last seen”.",
        "• Technical server logs: address, time and path of requests, type and version of the client.",
        "• Reports and bug reports you send: description, screenshot and a technical log. The log never holds message texts or tokens.",
      ],
    },
    {
      h: "Why we process it",
      p: [
        "• Account: so that you can sign in and people recognise you.",
        "• Recovery email: to let you back in when you have forgotten your password.",
        "• Conversations: to deliver messages and keep their history. Voice messages are transcribed and texts translated only when you ask for it or have turned it on in the settings.",
        "• Packs, saved pictures and the list of blocked people: so that they work on all your devices.",
        "• List of devices: so that you can see where you are signed in and sign out on any of them.",
        "• Device token, sign-up date and last-seen time: to deliver notifications and to show that date and time on your profile.",
        "• Logs, reports and bug reports: to keep the service running, stop violations and fix bugs.",
        "We use no data for advertising or profiling. The legal basis is the Terms of Use, which you accept when you sign up. You add the recovery email by your own consent and can remove it at any time.",
      ],
    },
    {
      h: "Access to your device",
      p: [
        "The camera, the microphone and your photos are used only while you are shooting, recording, calling or choosing an attachment. Calls go directly between devices or through the service’s relay and are not recorded.",
      ],
    },
    {
      h: "Who receives data",
      p: [
        "• The recipients of your messages and the subscribers of your channels.",
        "• The push services of the phone platforms: the device token and the content of the notification, encrypted so that only the device itself can read it.",
        "• Object storage: it keeps the media from your conversations, which open through temporary links after a permission check.",
        "• A content delivery network: it stands in front of the server and passes requests on.",
        "• An email delivery service: your address and the one-time code.",
        "• A translation service: the text, when you ask for its translation or have turned on auto-translation. A language model translates, or our own translation server when the model is unavailable. The translation is stored with the message. Secret chats are never translated.",
        "• Moderators: content that has been reported.",
        "• Authorities: only when the law requires it.",
        "The server and the storage are in Russia. The push services, the email service and the language model work abroad and receive only what is listed here.",
      ],
    },
    {
      h: "Retention and deletion",
      p: [
        "• Account data is kept as long as the account exists.",
        "• A deleted message disappears at once, and its attachments are erased from storage within 30 days.",
        "• The recovery email is kept until you remove it. One-time codes are valid for 15 minutes and are deleted once they are used or the email is removed.",
        "• Reports and bug reports are kept for up to 12 months. When an account is deleted, they are no longer linked to it.",
        "• Server logs are kept for up to 30 days.",
        `You can delete your account in the app: “Profile → Privacy → Delete account”. Your profile, email, messages, direct chats, channels, packs, list of devices and notification tokens are removed at once. Attachments become inaccessible at once and are erased within 30 days. Find out more at ${WEB_HOST}/delete-account.`,
        `If you cannot sign in, you can still ask us to delete your account: write to ${CONTACT_EMAIL}.`,
      ],
    },
    {
      h: "Your rights",
      p: [
        `You may learn what data we have about you, correct it, delete it or your whole account, and withdraw your consent for the recovery email by removing it. Profile and email are changed in the app; for everything else write to ${CONTACT_EMAIL}, and we will reply within 10 working days. You also have the right to complain to a data protection authority.`,
      ],
    },
    {
      h: "Security",
      p: [
        "Connections to the server are encrypted, passwords are hashed, and photos, videos and files are kept in private storage. Avatars, covers, stickers, sounds and voice messages open through direct links with random names, which the members of a conversation receive.\nOrdinary chats, groups and channels are not end-to-end encrypted. Secret chats are: the server keeps only ciphertext and who wrote to whom and when. Signing out erases the keys of secret chats on that device.",
      ],
    },
    {
      h: "Children",
      p: ["The app is not meant for anyone under 17, and we do not knowingly collect their data."],
    },
    {
      h: "Changes",
      p: [
        `We announce material changes in the app. The current version is always in the app (“Profile → Privacy → Privacy Policy”) and at ${WEB_HOST}/privacy.`,
      ],
    },
  ],
} satisfies LegalDocument;
