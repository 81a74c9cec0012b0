/*
 * Supplies the English terms of use as plain data, which the viewer shows section by section and
 * the tests compare with the Russian version. Numbers, line structure and quoted interface labels
 * have to agree in each paragraph, so paragraphs can't be merged, split or reordered in one
 * language alone.
 */
import { APP_NAME, CONTACT_EMAIL, LEGAL_EDITION_DATE } from "../constants";
import type { LegalDocument } from "./document";

/**
 * The prohibited items are one paragraph of five lines joined by "\n", and a browser test counts
 * the same five in Russian. As separate strings they would change the number of paragraphs and no
 * longer match. Digits inside quoted labels count too: the first section yields 17, 18, 18, 18.
 * Labels are compared with their case, so “Report” and “report” are two different labels, each
 * with its own Russian counterpart.
 */
export default {
  title: "Terms of Use",
  updated: `Last updated: ${LEGAL_EDITION_DATE}`,
  intro: `These are the terms on which you use ${APP_NAME}. By signing up and using the service you accept them. If you do not agree with them, stop using the app and delete your account.`,
  sections: [
    {
      h: "Who may use it",
      p: [
        "The app is for people aged 17 and over. Content marked 18+ stays hidden until you turn it on in the settings (“Profile → Privacy → Show 18+ content”) and confirm that you are 18 or older.",
      ],
    },
    {
      h: "What is prohibited",
      p: [
        "We have zero tolerance for objectionable content and abuse: in messages, in channel posts, in sticker and sound packs. The following is prohibited:",
        "• pornography and any sexualisation of minors;\n• threats, bullying, harassment, and incitement to violence or hatred;\n• other people’s personal data without their consent;\n• spam, fraud, and malicious links or files;\n• anything that is illegal or infringes the rights of authors.",
        "Lawful adult material in packs must always carry the 18+ mark.",
      ],
    },
    {
      h: "Reports and blocking",
      p: [
        "You can report any message, user, channel or pack: choose “Report” in the message menu or “report” on the user’s card. Moderators review reports within 24 hours, remove what breaks these terms and take away its author’s access.",
        "You can block a person: choose “Block” on their card. Their messages and notifications stop at once. The people you have blocked are listed here: “Profile → Privacy → Blocked”.",
      ],
    },
    {
      h: "Your content",
      p: [
        "Everything you send remains yours. We store and deliver it only to run the messenger. Whoever sends something is responsible for it.",
      ],
    },
    {
      h: "Your account",
      p: [
        "Keep your password safe. It can be reset only by email, and only if you added an address beforehand: “Profile → Privacy → Recovery email”.",
        "You can delete your account with all its data: “Profile → Privacy → Delete account”. We may restrict or remove accounts that break these terms.",
      ],
    },
    {
      h: "No warranty",
      p: [
        "The app is provided as is, without warranty of any kind. We do not promise uninterrupted service and are not liable for lost data.",
      ],
    },
    {
      h: "Contact",
      p: [`Send questions and complaints to ${CONTACT_EMAIL}.`],
    },
  ],
} satisfies LegalDocument;
