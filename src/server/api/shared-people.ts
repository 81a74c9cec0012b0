import type { Chat, ChatParticipant } from "./records";

/** The people of the last list, by their ids. */
let people: ReadonlyMap<string, ChatParticipant> = new Map();

function isSame(a: ChatParticipant, b: ChatParticipant): boolean {
  const names = Object.keys(a) as Array<keyof ChatParticipant>;
  return names.length === Object.keys(b).length && names.every((name) => a[name] === b[name]);
}

/** Makes equal records of a person one object: the user alone comes with every chat of every new list. */
export function sharePeople(list: readonly Chat[]): void {
  const met = new Map<string, ChatParticipant>();
  const share = (person: ChatParticipant): ChatParticipant => {
    if (!person?.id) return person;
    const known = met.get(person.id) ?? people.get(person.id);
    const shared = known && isSame(known, person) ? known : person;
    met.set(person.id, shared);
    return shared;
  };
  for (const chat of list) {
    if (Array.isArray(chat?.participants)) chat.participants = chat.participants.map(share);
  }
  people = met;
}
