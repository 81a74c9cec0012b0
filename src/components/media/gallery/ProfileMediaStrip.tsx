/*
 * Shows the first few media of a chat, by tab, as a preview that leads to the whole gallery.
 * Choosing a tab runs an effect that asks for its first page once and keeps the rows by tab, so
 * coming back to a loaded tab needs no request. The rows pass through useShownRows before they are
 * cut to the preview's size. Tiles, rows and the button below call onOpenAll with the current tab.
 */
import { ChevronRight } from "lucide-react";
import { useEffect, useState } from "react";
import { useT } from "@/platform/i18n";
import { api } from "@/server/api";
import type { Message } from "@/server/api/records";
import { rememberSignedUrls } from "@/server/media";
import { ChatMediaRow } from "./ChatMediaRow";
import { ChatMediaTile } from "./ChatMediaTile";
import { MediaTabs } from "./MediaTabs";
import { type ChatMediaTab, emptyTextOf, isGridTab } from "./tabs";
import { useShownRows } from "./useShownRows";

interface ProfileMediaStripProps {
  chatId: string;
  /** The whole gallery, on this tab. */
  onOpenAll: (tab: ChatMediaTab) => void;
}

/**
 * Three full lines of the three-column grid.
 */
const MOST_TILES = 9;
const MOST_ROWS = 4;

/**
 * Another chat gets a new Strip, so rows and counts of the former one can't stay on screen.
 */
export default function ProfileMediaStrip(props: ProfileMediaStripProps) {
  return <Strip key={props.chatId} {...props} />;
}

function Strip({ chatId, onOpenAll }: ProfileMediaStripProps) {
  const t = useT();
  const [tab, setTab] = useState<ChatMediaTab>("photo");
  const [loaded, setLoaded] = useState<Partial<Record<ChatMediaTab, readonly Message[]>>>({});
  const [counts, setCounts] = useState<Partial<Record<ChatMediaTab, number>>>({});
  const rows = useShownRows(loaded[tab]);
  // The effect depends on this boolean and not on the rows, so a change within a loaded list
  // doesn't run it again.
  const isLoaded = rows !== undefined;

  // A failed request is turned into an empty reply without counts: the tab then shows its empty
  // text, and the counts known so far stay.
  useEffect(() => {
    if (isLoaded) return;
    let isWanted = true;
    api
      .getChatMedia(chatId, tab)
      .catch(() => ({ results: [], counts: undefined }))
      .then((reply) => {
        // The cleanup has run if the tab was left or the strip removed meanwhile. The reply is
        // dropped then, and the tab is asked for again when it is next chosen.
        if (!isWanted) return;
        // The signed addresses are stored before the rows, so they are known when the tiles are
        // first drawn.
        for (const { signed } of reply.results) rememberSignedUrls(signed);
        if (reply.counts) setCounts(reply.counts);
        setLoaded((known) => ({ ...known, [tab]: reply.results }));
      });
    return () => {
      isWanted = false;
    };
  }, [chatId, tab, isLoaded]);

  // Given to the rows as onPlay, too. ChatMediaRow still handles two taps by itself: saving a
  // file, and stopping or resuming the current track.
  const openAll = () => onOpenAll(tab);
  return (
    <section className="grid gap-2">
      <MediaTabs chosen={tab} counts={counts} onChoose={setTab} />
      <div className="plate overflow-hidden">
        {!rows?.length ? (
          <p className="px-4 py-8 text-center text-row text-muted-foreground">
            {rows ? t(emptyTextOf(tab)) : t("Загрузка…")}
          </p>
        ) : (
          <>
            {isGridTab(tab) ? (
              <div className="grid grid-cols-3 gap-0.5">
                {rows.slice(0, MOST_TILES).map((row) => (
                  <ChatMediaTile key={row.id} row={row} isVideo={tab === "video"} onClick={openAll} />
                ))}
              </div>
            ) : (
              <div className="divided">
                {rows.slice(0, MOST_ROWS).map((row) => (
                  <ChatMediaRow key={row.id} row={row} tab={tab} onPlay={openAll} onJump={openAll} />
                ))}
              </div>
            )}
            <button
              type="button"
              onClick={openAll}
              className="focus-inside flex min-h-12 w-full items-center justify-between border-t border-divider px-4 text-row font-medium hover:bg-surface-3 active:bg-surface-3"
            >
              {[t("Все"), counts[tab]].filter(Boolean).join(" · ")}
              <ChevronRight size={18} className="text-muted-foreground" />
            </button>
          </>
        )}
      </div>
    </section>
  );
}
