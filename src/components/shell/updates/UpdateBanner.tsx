export interface UpdateBannerProps {
  /** Rounded corners, for the place in the chat list's header. */
  rounded?: boolean;
}

/** Offers a newer version of the app once one is known. No host tells the client of any yet: there is no offer. */
export function UpdateBanner(_props: UpdateBannerProps) {
  return null;
}
