/*
 * Draws the menu of a chat's header and runs the entry that is picked. The chat, its kind, the key
 * state and the user's pet are read from stores and folded into one plain situation. chatActions
 * turns that into a list of entries, and each entry becomes an item with an icon and a translated
 * label. A pick closes the menu first, then goes to performOnChat, except for the pet, which is
 * toggled here.
 */
import {
  ImageIcon,
  Images,
  KeyRound,
  Languages,
  Lock,
  type LucideIcon,
  MonitorSmartphone,
  PawPrint,
  Phone,
  Search,
  User,
  UserPlus,
  Users,
} from "lucide-react";
import { flushSync } from "react-dom";
import type { OverlayProps } from "@/components/conversation/state";
import { PointerMenu } from "@/components/kit";
import { togglePetInChat } from "@/components/pets/walking";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { useNarrowScreen } from "@/platform/viewport";
import { isGroup, peerOf } from "@/stores/chats";
import { secretAccessOf, useChat, useOwnId } from "@/stores/conversation";
import { usePetOf } from "@/stores/pets";
import { useSoftStyle } from "@/stores/theme";
import { useFocusReturn } from "../useFocusReturn";
import { type ChatAction, chatActions } from "./entries";
import { performOnChat } from "./performing";

const ICONS: Readonly<Record<ChatAction, LucideIcon>> = {
  profile: User,
  groupSettings: Users,
  search: Search,
  call: Phone,
  addPeople: UserPlus,
  media: Images,
  wallpaper: ImageIcon,
  pet: PawPrint,
  key: KeyRound,
  translation: Languages,
  moveKey: MonitorSmartphone,
  secretChat: Lock,
};

/** What can be done with the chat as a whole; it hangs under the button in the header. */
export default function ChatHeaderMenu({ state, overlay: { at }, onClose }: OverlayProps<"chat-menu">) {
  const t = useT();
  const withKeyboard = useFocusReturn();
  const isNarrow = useNarrowScreen();
  const isSoft = useSoftStyle() && isNarrow;
  const chat = useChat(state.chatId);
  const ownId = useOwnId();
  const kind = useStore(state.conversation.kind);
  const hasKey = useStore(secretAccessOf(state.chatId).state, (access) => Boolean(access?.key));
  const pet = usePetOf(ownId);
  // Stays below all the hooks, because React needs the same hooks in the same order on every
  // render.
  if (!chat || !kind) return null;
  const entries = chatActions({
    kind,
    isGroup: isGroup(chat),
    peer: peerOf(chat, ownId),
    isRequested: Boolean(chat.pending_for),
    hasKey,
    isSoft,
    pet: pet && (pet.chat_id === state.chatId ? "here" : "elsewhere"),
    isWithoutPets: chat.pet_limit === 0,
  });
  const items = entries.map(({ action, label }) => {
    const Icon = ICONS[action];
    return {
      label: t(label),
      icon: <Icon size={20} />,
      onClick: () => {
        // Renders the closing at once, so the action starts after that render instead of sharing a
        // batch with it.
        flushSync(onClose);
        // The table behind performOnChat has no deed for the pet: toggling it needs the pet
        // itself, which this component holds.
        if (action === "pet") {
          if (pet) void togglePetInChat(pet, state.chatId);
        } else performOnChat(state, action);
      },
    };
  });
  return <PointerMenu {...at} {...{ items, onClose, withKeyboard }} />;
}
