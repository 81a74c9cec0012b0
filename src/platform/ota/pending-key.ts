/** A file of its own: the start looks whether there is a record, and loads what it takes to read one only then. */
export const PENDING_KEY = "velk:ota-pending";
