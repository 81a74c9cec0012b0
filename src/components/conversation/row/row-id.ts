import type { Row } from "@/stores/conversation";

/** The element of a row: "msg-" and the message's id, which changes once when the server names it. */
export const rowId = ({ id }: Pick<Row, "id">): string => `msg-${id}`;
