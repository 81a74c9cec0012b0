/*
 * Ties a post card's parts to the feed around them, through a context and a shared post type.
 */
import { use } from "react";
import type { Post } from "@/server/api/records";
import type { Row } from "@/stores/conversation";
import { PostContext, type PostSurroundings } from "./context";

/** A post as the client holds it. */
export type PostRow = Row & Post;

/**
 * Throws without a provider, so callers needn't check for null.
 */
export function useSurroundings(): PostSurroundings {
  const surroundings = use(PostContext);
  if (!surroundings) throw new Error("A post card stands outside of its feed");
  return surroundings;
}
