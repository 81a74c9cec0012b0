import { ApiError, api } from "@/server/api";

/** The direct chat with a person, whether it is there already or not. */
export async function findDirectChat(personId: string): Promise<string> {
  try {
    return (await api.createDirectChat(personId)).id;
  } catch (error) {
    if (error instanceof ApiError && error.message === "exists" && error.chatId) return error.chatId;
    throw error;
  }
}
