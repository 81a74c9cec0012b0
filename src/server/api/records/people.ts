/** A person as the people search shows them. */
export interface PersonHit {
  id: string;
  username: string;
  avatar_url?: string | null;
  bio?: string;
  is_bot?: boolean;
  aura_color?: string;
  aura_text?: string;
}
