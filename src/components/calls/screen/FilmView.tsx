/*
 * Draws a film from its stream, or holds its place when the page has none.
 */
import { FilmHole, StreamVideo } from "@/components/calls/stage";
import type { Film } from "./films";

export const FilmView = ({ film }: { film: Film }) =>
  film.stream ? (
    <StreamVideo stream={film.stream} isWhole={film.isWhole} isMirrored={film.isMirrored} />
  ) : (
    <FilmHole {...film.hole} />
  );
