import { config } from "@/platform/config";

export const APP_NAME = "OVK";
/** Shown as it stands in every language. Change it with every change of the texts. */
export const LEGAL_EDITION_DATE = "2026-10-25";
export const CONTACT_EMAIL = config.contactEmail;
export const DATA_CONTROLLER_NAME = config.dataControllerName;
/** Pages of the web host as people read and type them: without the scheme. */
export const WEB_HOST = config.webHost.replace(/^https?:\/\//, "");
