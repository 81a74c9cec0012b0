import logo from "./logo.png";

/** The client's mark as a picture; logo.svg holds the same drawing, from which the picture is made. */
export const APP_LOGO_URL = logo;
