/*
 * Stacks the chat, saved and Wall sections over each other and shows the one that the route names,
 * while those visited before stay mounted, invisible and inert. One `PaneMotion` is shared by the
 * chat section and the navigation bar, so that the bar moves together with the list when a chat
 * slides over it.
 */
import { type ReactNode, useEffect, useState } from "react";
import { classes } from "@/components/kit";
import { AppNav } from "@/components/shell/nav";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { openChat, savedChat, wallState } from "@/stores/chats";
import { ChatSection } from "./ChatSection";
import { Conversation } from "./Conversation";
import { PaneMotion } from "./PaneMotion";
import type { Section } from "./routes";

interface NarrowLayoutProps {
  section: Section;
  list: ReactNode;
}

/** One section at a time over the whole screen; those that were shown stay as they are. */
export function NarrowLayout({ section, list }: NarrowLayoutProps) {
  const openId = useStore(openChat, (open) => open?.id ?? null);
  // The initializer runs once, so the motion lasts as long as the layout and takes the chat open
  // at that time as its start.
  const [motion] = useState(() => new PaneMotion(openId));
  const { isSettled } = useStore(motion.stage);
  useEffect(() => motion.start(), [motion]);

  const [visited, setVisited] = useState<readonly Section[]>([section]);
  // Grows during render. From chat to saved it becomes chat, saved; the Wall isn't mounted before
  // its first visit.
  if (!visited.includes(section)) setVisited([...visited, section]);
  const layer = (name: Section, content: () => ReactNode) =>
    (name === section || visited.includes(name)) && (
      <div
        key={name}
        inert={name !== section}
        className={classes("absolute inset-0", name !== section && "invisible")}
      >
        {content()}
      </div>
    );

  // The bar stays mounted but inert while a chat slides in, and is removed when the movement has
  // settled. It is back as soon as closing begins.
  const isChatOpen = section === "chat" && openId !== null;
  return (
    <div className="relative isolate h-full overflow-clip bg-background">
      {layer("chat", () => (
        <ChatSection motion={motion} list={list} />
      ))}
      {layer("saved", () => (
        <SavedSection isActive={section === "saved"} />
      ))}
      {layer("wall", () => (
        <WallSection isActive={section === "wall"} />
      ))}
      {!(isChatOpen && isSettled) && (
        // over the sections and under the panes, it moves with the list behind them
        <div ref={motion.holdBehind} inert={isChatOpen} className="pointer-events-none absolute inset-0 z-10">
          <AppNav />
        </div>
      )}
    </div>
  );
}

function SavedSection({ isActive }: { isActive: boolean }) {
  const saved = useStore(savedChat);
  if (!saved) return <Loading />;
  return <Conversation open={{ id: saved.id, kind: "saved" }} chat={saved} isActive={isActive} />;
}

function WallSection({ isActive }: { isActive: boolean }) {
  // Just the id is selected, so a new count of posts doesn't redraw this section.
  const wallId = useStore(wallState, (wall) => wall?.id);
  if (!wallId) return <Loading />;
  const open = { id: wallId, kind: "wall", title: "Стена" } as const;
  return <Conversation open={open} chat={undefined} isActive={isActive} />;
}

function Loading() {
  const t = useT();
  return <p className="grid h-full place-items-center text-muted-foreground">{t("Загрузка…")}</p>;
}
