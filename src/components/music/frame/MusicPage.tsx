import { type ReactNode, type RefObject, useLayoutEffect, useRef } from "react";
import { PageHeader, type PageHeaderProps } from "@/components/kit";
import { useBackAction, useReturnedFocus } from "@/platform/viewport";
import { PlayerBar } from "./PlayerBar";

interface MusicPageProps extends PageHeaderProps {
  /** Opens the station that plays. */
  onLive?: () => void;
  /** Where the page was scrolled to when it was left, in pixels: it opens there again. */
  place?: RefObject<number>;
  /** Names this visit: coming back by keyboard returns the focus to the button that led away. */
  visit?: string;
  children: ReactNode;
}

/** One view of the music page. What is open over the lists is closed by the back action as well. */
export function MusicPage({ onLive, place, visit, children, ...header }: MusicPageProps) {
  useBackAction(header.onBack !== undefined, () => header.onBack?.(), true);
  const scroller = useRef<HTMLElement>(null);
  useReturnedFocus(scroller, visit ?? "", true, visit === undefined);
  useLayoutEffect(() => {
    const element = scroller.current;
    if (!element || !place) return;
    element.scrollTop = place.current;
    return () => {
      place.current = element.scrollTop;
    };
  }, [place]);
  return (
    <div className="text-first relative flex h-full flex-col">
      <PageHeader {...header} />
      <main ref={scroller} data-scroll className="under-header min-h-0 flex-1 overflow-y-auto">
        <div className="mx-auto flex min-h-full max-w-[40rem] flex-col px-4 pt-3 pb-[max(var(--sab)+12px,var(--mint-nav-space,0px)+4px)]">
          <div className="flex flex-1 flex-col gap-4 pb-4">{children}</div>
          <PlayerBar onLive={onLive} />
        </div>
      </main>
    </div>
  );
}
