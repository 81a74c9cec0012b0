/*
 * Cuts a text at the web addresses in it: these become links, and the stretches between them go
 * through renderInlineEmoji. A tap on a link is handled by `follow` instead of the browser.
 */
import { Fragment, type MouseEvent, type ReactNode } from "react";
import { renderInlineEmoji } from "@/components/content/emoji";
import { openExternalLink } from "@/platform/host";
import { navigate } from "@/platform/links";
import { findAddresses, parseAppLink, withScheme } from "@/platform/markup";

/** Share links of the service open here, all others outside. */
function follow(event: MouseEvent, address: string): void {
  // Without this the browser would open the href as well.
  event.preventDefault();
  event.stopPropagation();
  const route = parseAppLink(address);
  if (route) navigate(route);
  else openExternalLink(withScheme(address));
}

/** A plain text in which web addresses can be followed and emoji are pictures. */
export function LinkifiedText({ text }: { text: string }): ReactNode {
  const addresses = findAddresses(text);
  if (addresses.length === 0) return renderInlineEmoji(text, "p0");
  const pieces: ReactNode[] = [];
  // Everything before `cursor` is drawn already, so addresses must come in ascending order. With
  // one at 5 to 12 in a text of 20, the pieces are 0–5, the link, and 12–20, keyed p0, a5 and p12.
  let cursor = 0;
  const addText = (end: number) => {
    if (end > cursor) {
      const piece = renderInlineEmoji(text.slice(cursor, end), `p${cursor}`);
      pieces.push(<Fragment key={`p${cursor}`}>{piece}</Fragment>);
    }
    cursor = end;
  };
  for (const { address, start, end } of addresses) {
    addText(start);
    pieces.push(
      <a
        key={`a${start}`}
        href={withScheme(address)}
        target="_blank"
        rel="noopener noreferrer"
        className="underline decoration-from-font underline-offset-2 wrap-anywhere"
        onClick={(event) => follow(event, address)}
      >
        {address}
      </a>,
    );
    cursor = end;
  }
  addText(text.length);
  return pieces;
}
