import { AddingStickers } from "./adding";
import { Busy } from "./busy";
import { PackShelf } from "./shelf";

/** The user's packs and what is being done with them, for as long as the panel is open, whatever tab one looks at. */
export class StickerDesk {
  readonly shelf = new PackShelf();
  readonly busy = new Busy();
  readonly adding = new AddingStickers(this.shelf, this.busy);
}
