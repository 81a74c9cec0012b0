import { account } from "./operations/account";
import { bots } from "./operations/bots";
import { channels } from "./operations/channels";
import { chats } from "./operations/chats";
import { community } from "./operations/community";
import { firstApi } from "./operations/first";
import { messages } from "./operations/messages";
import { music } from "./operations/music";
import { people } from "./operations/people";
import { secret } from "./operations/secret";
import { services } from "./operations/services";
import { sounds } from "./operations/sounds";
import { stickers } from "./operations/stickers";
import { themes } from "./operations/themes";
import { uploads } from "./operations/uploads";

/** Every operation of the server, by name: screens and services ask for things here and nowhere else. */
export const api = {
  ...firstApi,
  ...account,
  ...bots,
  ...channels,
  ...chats,
  ...community,
  ...messages,
  ...music,
  ...people,
  ...secret,
  ...services,
  ...sounds,
  ...stickers,
  ...themes,
  ...uploads,
};
