/*
 * Lets a bot post a question with flower buttons and counts the presses. The choices live in a
 * "votes" record under the message's id, and the message's text is rebuilt from them after each
 * counted press.
 */
import { type Found, patchMessage, post, tellChanged } from "../chatting/posting";
import type { KeptMessage, Room } from "../chatting/rooms";
import { messageFor } from "../chatting/views";
import type { Service } from "../context";

const QUESTION = "Что посадить у калитки?";
const FLOWERS = { peony: "Пионы", poppy: "Маки", aster: "Астры" };
const BOARD = "board";

type Flower = keyof typeof FLOWERS;
/** Who has chosen what, by message. */
interface Vote {
  id: string;
  choices: Record<string, Flower>;
}

const votes = (service: Service) => service.store.collection<Vote>("votes");

/**
 * hasOwn, because `in` would also accept inherited names such as "toString".
 */
const isFlower = (data: string): data is Flower => Object.hasOwn(FLOWERS, data);

function textOf({ choices }: Vote): string {
  // Goes through the flowers, not the choices, so those without votes show a 0.
  const counts = Object.entries(FLOWERS).map(
    ([flower, name]) => `${name}: ${Object.values(choices).filter((choice) => choice === flower).length}`,
  );
  return `${QUESTION}\n${counts.join(" · ")}`;
}

/** Lets a bot ask something that people answer by its buttons. */
export function askVote(service: Service, room: Room, botId: string, at: string): KeptMessage {
  const message = post(
    service,
    room,
    botId,
    {
      content: textOf({ id: "", choices: {} }),
      buttons: [
        Object.entries(FLOWERS).map(([data, text]) => ({ text, data })),
        [{ text: "Предложить своё", data: BOARD }],
        [{ text: "Каталог", web_app: { url: `${service.address()}/apps/garden/catalogue/` } }],
      ],
    },
    { at },
  );
  // Comes after the post, since the record needs the id that the message gets there.
  votes(service).put({ id: message.id, choices: {} });
  return message;
}

/** What a button of such a message does; null for those of others. */
export function pressVoteButton(service: Service, found: Found, userId: string, data: string) {
  const vote = votes(service).get(found.message.id);
  if (!vote) return null;
  if (data === BOARD) return { open: "/profile/ideas" };
  if (!isFlower(data)) return null;
  if (vote.choices[userId] === data) return { toast: "Ваш голос уже здесь", toast_kind: "error" };
  // One entry per person, so another flower moves the vote: from peony to poppy, one count falls
  // by 1 and the other rises by 1.
  const counted = votes(service).put({ ...vote, choices: { ...vote.choices, [userId]: data } });
  const { room, message } = patchMessage(service, found, { content: textOf(counted) });
  tellChanged(service, room);
  return { message: messageFor(service, room, message, userId), toast: "Голос учтён" };
}
