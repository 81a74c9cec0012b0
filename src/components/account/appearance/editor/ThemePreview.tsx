/*
 * Shows one of three pictures of the client, inside a box that is given the theme being edited.
 * The choice lives in this component, so hiding the preview and showing it again goes back to the
 * chats.
 */
import { useState } from "react";
import { Segments } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { Theme } from "@/server/api/records";
import { ThemeBox } from "../ThemeBox";
import { ChatsPicture, SettingsPicture, TalkPicture } from "./pictures";

/**
 * The keys are also the type of the choice below.
 */
const PICTURES = { chats: ChatsPicture, talk: TalkPicture, settings: SettingsPicture };

/** Three screens of the client as they would look, each style in its own way. */
export function ThemePreview({ theme }: { theme: Theme }) {
  const t = useT();
  const [shown, setShown] = useState<keyof typeof PICTURES>("chats");
  // The picture gets a single boolean from the theme, so its props stay equal while a colour is
  // dragged.
  const Picture = PICTURES[shown];
  return (
    <div className="grid shrink-0 grid-cols-[minmax(0,1fr)] gap-3">
      <Segments
        label={t("Предпросмотр")}
        value={shown}
        options={[
          ["chats", t("Чаты")],
          ["talk", t("Переписка")],
          ["settings", t("Настройки")],
        ]}
        onValueChange={setShown}
      />
      <ThemeBox
        theme={theme}
        className="lift-2 relative mx-auto h-[420px] w-full max-w-[380px] overflow-hidden rounded-[28px] border border-border text-row"
      >
        <Picture isSoft={theme.shape.style === "soft"} />
      </ThemeBox>
    </div>
  );
}
