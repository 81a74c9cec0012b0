import type { Service } from "./context";
import { createAccount } from "./profiles";
import { fillBench, fillFeeds, fillSample } from "./sample";
import { PEOPLE, type SamplePerson } from "./sample/people";

/** People to try the client with; their addresses are confirmed, so that a password can be recovered. */
export const SAMPLE_ACCOUNTS = [
  { login: "anna", password: "anna-demo", email: "anna@ovk.invalid" },
  { login: "boris", password: "boris-demo", email: "boris@ovk.invalid" },
  { login: "mina", password: "mina-demo", email: "mina@ovk.invalid" },
] as const;

async function people(service: Service): Promise<void> {
  for (const { login, password, email } of SAMPLE_ACCOUNTS) {
    const { username: _, look: __, ...profile }: SamplePerson = PEOPLE[login];
    await createAccount(service, {
      login,
      password,
      acceptsTerms: true,
      profile: { ...profile, email, email_verified: true, email_prompt_off: true },
    });
  }
}

/** What a service can be filled with; each starts from an empty one. */
export const states = {
  empty: async () => {},
  people,
  /** Lively: conversations, groups, channels and the Wall of a dozen friends. */
  sample: async (service: Service) => {
    await people(service);
    await fillSample(service);
  },
  /** For tests of channels and the Wall: 130 posts in each, with one of everything that a post can carry. */
  feeds: async (service: Service) => {
    await people(service);
    await fillFeeds(service);
  },
  /** For measuring: 1,000 chats, one of them with 10,000 messages. */
  bench: async (service: Service) => {
    await people(service);
    await fillBench(service);
  },
} satisfies Record<string, (service: Service) => Promise<void>>;

export type StateName = keyof typeof states;
