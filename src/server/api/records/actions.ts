/** A social action: one tap says in the chat that somebody winks at somebody. */
export interface Action {
  /** Missing until it was saved. */
  id?: string;
  emoji: string;
  name: string;
  name_en?: string | null;
  name_ko?: string | null;
  /** Russian, third person singular, without subject and object. */
  verb: string;
  /** About the sender alone. */
  solo?: boolean;
  /** How it plays at the others: "pop" unless it is another known one. */
  fx?: string | null;
  /** Only false hides it. */
  is_active?: boolean;
  premium?: boolean;
  adult?: boolean;
  order?: number;
  /** Sentences with "{who}" and "{whom}", as the reader's part in it and language want them. */
  phrase_en?: string | null;
  phrase_ko?: string | null;
  phrase_ru_self?: string | null;
  phrase_en_self?: string | null;
  phrase_ko_self?: string | null;
  phrase_ru_you?: string | null;
  phrase_en_you?: string | null;
  phrase_ko_you?: string | null;
}
