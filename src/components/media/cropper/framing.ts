import { limit, type Placement, zoomAbout } from "@/platform/pictures";
import type { Point } from "@/platform/point";

export const MAX_ZOOM = 4;

interface Size {
  width: number;
  height: number;
}

/** A frame and the picture in it. The placement's scale is the zoom, 1 just fills the frame; its point is never positive. */
export class Framing {
  /** Screen pixels for a pixel of the picture at zoom 1. */
  readonly scale: number;

  constructor(
    readonly frame: Size,
    readonly picture: Size,
  ) {
    this.scale = Math.max(frame.width / picture.width, frame.height / picture.height);
  }

  sizeAt(zoom: number): Size {
    const { width, height } = this.picture;
    return { width: width * this.scale * zoom, height: height * this.scale * zoom };
  }

  /** Moved so that no gap shows in the frame. */
  keep({ scale, x, y }: Placement): Placement {
    const { width, height } = this.sizeAt(scale);
    return {
      scale,
      x: limit(x, this.frame.width - width, 0),
      y: limit(y, this.frame.height - height, 0),
    };
  }

  centre(zoom: number): Placement {
    const { width, height } = this.sizeAt(zoom);
    return this.keep({
      scale: zoom,
      x: (this.frame.width - width) / 2,
      y: (this.frame.height - height) / 2,
    });
  }

  zoom(from: Placement, focus: Point, zoom: number): Placement {
    return this.keep(zoomAbout(focus, from, limit(zoom, 1, MAX_ZOOM)));
  }

  /** What of the picture stands in the frame, in its own pixels: x, y, width, height. */
  regionOf({ scale, x, y }: Placement): [number, number, number, number] {
    const drawn = this.scale * scale;
    return [-x / drawn, -y / drawn, this.frame.width / drawn, this.frame.height / drawn];
  }
}
