/** The bot behind a mini app. */
export interface MiniAppBot {
  id: string;
  username: string;
  avatar_url?: string | null;
}

/** One launch of a bot's page, signed for whoever opened it. */
export interface MiniAppSession {
  url: string;
  /** Only the bot's own server reads it; the client hands it on as it is. */
  init_data: string;
  /** May be empty. */
  title: string;
  bot: MiniAppBot;
}

/** A row of the catalogue. */
export interface MiniAppListing {
  bot: MiniAppBot;
  title: string;
  description?: string;
  /** How many people have opened it. */
  users?: number;
}
