/** How one chat is translated for the caller. */
export interface ChatTranslation {
  available?: boolean;
  is_group?: boolean;
  my_language?: string;
  /** In a direct chat. */
  peer_language?: string;
  /** In a group. */
  peer_languages?: string[];
  translate_out?: boolean;
  translate_in?: boolean;
}
