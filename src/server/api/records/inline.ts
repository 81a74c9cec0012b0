/** One answer of a bot that was asked from the text field. */
export interface InlineResult {
  id: string;
  title: string;
  description?: string;
  thumb_url?: string | null;
}
