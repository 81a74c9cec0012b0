import type { Service } from "./context";
import { createAccount } from "./profiles";
import { fillBench, fillSample } from "./sample";

/** People to try the client with; their addresses are confirmed, so that a password can be recovered. */
export const SAMPLE_ACCOUNTS = [
  { login: "anna", password: "anna-demo", aura_color: "#f2784b", bio: "Чай, книги и длинные голосовые" },
  { login: "boris", password: "boris-demo", aura_color: "#35d07f", bio: "На связи после обеда" },
  { login: "mina", password: "mina-demo", aura_color: "#7a6ff0", bio: "서울 → Москва" },
] as const;

async function people(service: Service): Promise<void> {
  for (const { login, password, aura_color, bio } of SAMPLE_ACCOUNTS) {
    await createAccount(service, {
      login,
      password,
      acceptsTerms: true,
      profile: {
        aura_color,
        bio,
        email: `${login}@ovk.invalid`,
        email_verified: true,
        email_prompt_off: true,
      },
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
  /** For measuring: 1,000 chats, one of them with 10,000 messages. */
  bench: async (service: Service) => {
    await people(service);
    await fillBench(service);
  },
} satisfies Record<string, (service: Service) => Promise<void>>;

export type StateName = keyof typeof states;
