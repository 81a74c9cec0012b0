/**
 * In a file of its own: the start only checks whether a record exists, and loads the code that reads it when it does.
 */
export const PENDING_KEY = "velk:ota-pending";
