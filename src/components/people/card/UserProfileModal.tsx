/*
 * Opens a person's card as a dialog and holds what its two looks share. Card collects the profile
 * and its related state through hooks, packs them with the callbacks into one object, and hands
 * that to SoftLook or PlainLook depending on the style in use. A look asks for a sheet through
 * open(), which sets a single state here, and the matching sheet is drawn beside the dialog's
 * content. Calling, searching and opening an app close the card before they act.
 */
import { type CSSProperties, useState } from "react";
import { classes, Dialog, DialogContent, DialogTitle, SheetGrip, useSwipeToClose } from "@/components/kit";
import { ChatMediaGallery, type ChatMediaTab } from "@/components/media/gallery";
import { SavedGallery } from "@/components/media/saved";
import { openMiniApp } from "@/components/mini-apps/opening";
import { ReportSheet } from "@/components/people/report";
import { ChatPickerSheet } from "@/components/sharing/chat-picker";
import { useT } from "@/platform/i18n";
import { profileShareText, shareProfileLink, tellShared } from "@/platform/links";
import { useNarrowScreen } from "@/platform/viewport";
import { applyChatMute } from "@/stores/chats";
import { useSoftStyle } from "@/stores/theme";
import { ChatMuteSheet } from ".";
import { useBlocking, useMuteState, useProfile, useSavedPreview } from "./facts";
import { PlainLook } from "./PlainLook";
import { SoftHeader, SoftLook } from "./SoftLook";
import { useWriting } from "./writing";

interface UserProfileModalProps {
  userId: string;
  onClose: () => void;
  /** Without it there is nothing to call with. */
  onCall?: () => void;
  /** The chat that one shares with this person: it can be muted, and its media shown. */
  chatId?: string;
  /** Looks for messages in that chat. */
  onSearch?: () => void;
  /**
   * Gets the id of the message picked in the chat's media, once the gallery and the card are
   * closed. Without it, both just close.
   */
  onJump?: (messageId: string) => void;
}

/** What opens over the card; one at a time. */
export type CardSheet =
  { kind: "share" | "saved" | "report" | "mute" } | { kind: "media"; tab: ChatMediaTab };

/** A page on soft phones, a sheet on the others; beside the screen where there is room. */
const PLACES = {
  softNarrow: "inset-0 h-full max-w-none rounded-none bg-background",
  softWide:
    "wide:right-0 wide:left-auto wide:m-0 wide:h-full wide:w-[400px] wide:max-w-none wide:rounded-none",
  plainWide:
    "wide:top-4 wide:right-4 wide:bottom-auto wide:left-auto wide:m-0 wide:w-[400px] wide:max-w-none",
};
/**
 * The 2rem in plainWide go with wide:top-4: 1rem above the sheet and as much below. With a rem of
 * 16 px, a window 800 px high allows a sheet of 768 px.
 */
const HEIGHTS = {
  soft: { maxHeight: "none" },
  plainNarrow: { maxHeight: "85dvh" },
  plainWide: { maxHeight: "calc(100dvh - 2rem)" },
} satisfies Record<string, CSSProperties>;

/** The key drops all state for another person: late answers would show up on the wrong card. */
export default function UserProfileModal(props: UserProfileModalProps) {
  return <Card key={props.userId} {...props} />;
}

function Card({ userId, onClose, onCall, chatId, onSearch, onJump }: UserProfileModalProps) {
  const t = useT();
  const isSoft = useSoftStyle();
  const isNarrow = useNarrowScreen();
  // Handed to the dialog only in the plain style, but called in both, since hooks must run in the
  // same order on each draw.
  const swipe = useSwipeToClose(onClose);
  const profile = useProfile(userId);
  const saved = useSavedPreview(userId);
  const blocking = useBlocking(userId);
  // Called without a chatId too, as a hook cannot be skipped; the mute button and its sheet each
  // check for the chat.
  const muteState = useMuteState(chatId);
  const { isOpening, write } = useWriting(profile, onClose);
  // One value instead of a flag for each sheet, so opening one replaces another.
  const [sheet, setSheet] = useState<CardSheet | null>(null);

  const closeSheet = () => setSheet(null);
  /** Closes the card, then does what the caller offers. */
  const leaveFor = (act: (() => void) | undefined) =>
    act &&
    (() => {
      // Runs on the tap, not while drawing. For a missing callback leaveFor gives undefined
      // instead of a function, and the looks hide the button by that.
      onClose();
      act();
    });
  // Rules out null, which stands for loading, and "failed". TypeScript follows the check through
  // this constant, so the record's fields can be read below without another test.
  const isThere = profile !== null && profile !== "failed";
  // Empty without a profile; the dialog's title and the report's title have other words for that
  // case.
  const name = isThere ? profile.username : "";
  // False without a profile, and then the status line is drawn in place of a look. onClose goes
  // along unwrapped, as SoftLook's write button may need nothing more than to close the card.
  const look = isThere && {
    profile,
    saved,
    blocking,
    muteState,
    chatId,
    isOpening,
    write,
    // The card closes first, so it does not stay above the app it opens.
    openApp: () => {
      onClose();
      void openMiniApp({ botId: profile.id, botName: profile.username });
    },
    onCall: leaveFor(onCall),
    onSearch: leaveFor(onSearch),
    onClose,
    open: setSheet,
  };
  // Soft takes both sets, and the "wide:" classes replace the full page where there is room.
  // plainWide holds "wide:" classes alone, so on a narrow screen the plain card keeps the dialog's
  // own place.
  const place = isSoft ? `${PLACES.softNarrow} ${PLACES.softWide}` : PLACES.plainWide;
  return (
    <Dialog open onOpenChange={onClose}>
      <DialogContent
        ref={isSoft ? undefined : swipe}
        withClose={!isSoft}
        className={classes("flex flex-col gap-0 p-0 pb-(--sab) wide:p-0", place)}
        style={HEIGHTS[isSoft ? "soft" : isNarrow ? "plainNarrow" : "plainWide"]}
      >
        <DialogTitle className="sr-only">{name || t("Профиль")}</DialogTitle>
        {!isSoft && <SheetGrip />}
        {isSoft && (
          <SoftHeader onBack={onClose} onShare={isThere ? () => setSheet({ kind: "share" }) : undefined} />
        )}
        {look ? (
          isSoft ? (
            <SoftLook {...look} />
          ) : (
            <PlainLook {...look} />
          )
        ) : (
          <p role="status" className="m-auto px-6 py-20 text-center text-muted-foreground">
            {t(profile === "failed" ? "Не удалось загрузить профиль" : "Загрузка…")}
          </p>
        )}
      </DialogContent>
      {sheet?.kind === "share" && (
        <ChatPickerSheet
          open
          title={t("Отправить профиль {name}", { name })}
          text={profileShareText(name)}
          onClose={closeSheet}
          onShareOutside={() => void shareProfileLink(name).then(tellShared)}
        />
      )}
      {sheet?.kind === "saved" && (
        <SavedGallery profileId={userId} title={t("Сохранёнки {name}", { name })} onClose={closeSheet} />
      )}
      {sheet?.kind === "report" && (
        <ReportSheet
          target={{ type: "user", id: userId }}
          title={name ? t("Жалоба на {name}", { name }) : t("Жалоба на пользователя")}
          onClose={closeSheet}
        />
      )}
      {sheet?.kind === "mute" && chatId && (
        <ChatMuteSheet
          name={name}
          state={muteState}
          onClose={closeSheet}
          onPick={(span) => {
            // The sheet closes at once and does not wait for the mute to be applied.
            closeSheet();
            void applyChatMute(chatId, span);
          }}
        />
      )}
      {sheet?.kind === "media" && chatId && (
        <ChatMediaGallery
          chatId={chatId}
          title={name}
          initialTab={sheet.tab}
          onClose={closeSheet}
          onJump={(messageId) => {
            // Goes from the top down, gallery and then card, so that neither lies over the chat
            // when the jump happens.
            closeSheet();
            onClose();
            onJump?.(messageId);
          }}
        />
      )}
    </Dialog>
  );
}
