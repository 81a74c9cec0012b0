/*
 * Offers what can be attached to a post and hands the choice to the desk. The four kinds of file
 * share one hidden input, which is set up for the chosen kind just before it opens. A drawing goes
 * through its own sheet, and a poll is begun by writing blank options into the draft. The menu
 * itself remembers only whether the drawing sheet is open.
 */
import { BarChart3, Brush, File as FileIcon, Image, type LucideIcon, Music, Video } from "lucide-react";
import { type ReactNode, useRef, useState } from "react";
import { Menu, MenuItem } from "@/components/kit";
import { GraffitiSheet } from "@/components/media/drawing";
import { type FileMode, SOUNDS } from "@/components/media/tray";
import { takeFiles } from "@/platform/files";
import { translate } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { PostDesk } from "./PostDesk";
import { LEAST_OPTIONS } from "./polls";

/**
 * `accept` narrows what the system's file chooser offers; an empty one sets no limit. `mode` goes
 * to the desk along with the files.
 */
const FILES: ReadonlyArray<{ mode: FileMode; label: string; icon: LucideIcon; accept: string }> = [
  { mode: "photo", label: "Фото", icon: Image, accept: "image/*" },
  { mode: "video", label: "Видео", icon: Video, accept: "video/*" },
  { mode: "audio", label: "Музыка", icon: Music, accept: SOUNDS },
  { mode: "file", label: "Файл", icon: FileIcon, accept: "" },
];

const ICON_PX = 20;

interface AttachMenuProps {
  desk: PostDesk;
  /** The button that opens the menu. */
  trigger: ReactNode;
  /** Called when a poll was begun: its question is typed next. */
  onPoll: () => void;
}

/** What a post can have besides words. */
export function AttachMenu({ desk, trigger, onPoll }: AttachMenuProps) {
  const chooser = useRef<HTMLInputElement>(null);
  // Read only when the chosen files arrive, and nothing on screen depends on it, so a ref does
  // without a new render.
  const mode = useRef<FileMode>("file");
  const [isDrawing, setDrawing] = useState(false);
  // A poll can't be begun once files are attached.
  const hasFiles = useStore(desk.written, ({ files }) => files.length > 0);
  const choose = (kind: (typeof FILES)[number]) => {
    mode.current = kind.mode;
    // Set on the element directly: the chooser opens on the next line, before a state change could
    // reach the input through a render.
    chooser.current!.accept = kind.accept;
    chooser.current!.click();
  };
  // Options that aren't null are what makes the draft a poll, even while they are all blank
  // strings. The focus then goes where the question is typed.
  const startPoll = () => {
    desk.write({ options: Array(LEAST_OPTIONS).fill("") });
    onPoll();
  };
  return (
    <>
      <Menu side="top" align="start" sideOffset={8} collisionPadding={8} trigger={trigger}>
        {FILES.map((kind) => (
          <MenuItem key={kind.mode} icon={<kind.icon size={ICON_PX} />} onSelect={() => choose(kind)}>
            {translate(kind.label)}
          </MenuItem>
        ))}
        <MenuItem icon={<Brush size={ICON_PX} />} onSelect={() => setDrawing(true)}>
          {translate("Граффити")}
        </MenuItem>
        <MenuItem icon={<BarChart3 size={ICON_PX} />} disabled={hasFiles} onSelect={startPoll}>
          {translate("Опрос")}
        </MenuItem>
      </Menu>
      <input
        ref={chooser}
        type="file"
        multiple
        hidden
        onChange={(event) => desk.addPostFiles(takeFiles(event), mode.current)}
      />
      {isDrawing && (
        <GraffitiSheet
          onClose={() => setDrawing(false)}
          onPick={({ file_url }) => {
            // The sheet closes at once; adding the drawing goes on without it.
            setDrawing(false);
            void desk.intake.addGraffitiAttachment(file_url, "graffiti.png");
          }}
        />
      )}
    </>
  );
}
