import type { Resource } from "../context";
import { account } from "./account";
import { actions } from "./actions";
import { bots } from "./bots";
import { bugReports } from "./bug-reports";
import { calls } from "./calls";
import { channels } from "./channels";
import { chats } from "./chats";
import { groups } from "./groups";
import { history } from "./history";
import { ideabox } from "./ideabox";
import { ideas } from "./ideas";
import { inlineBots } from "./inline-bots";
import { keyTransfer } from "./key-transfer";
import { live } from "./live";
import { liveText } from "./live-text";
import { media } from "./media";
import { messages } from "./messages";
import { metrics } from "./metrics";
import { music } from "./music";
import { obs } from "./obs";
import { others } from "./others";
import { people } from "./people";
import { pets } from "./pets";
import { pictures } from "./pictures";
import { posts } from "./posts";
import { profiles } from "./profiles";
import { reports } from "./reports";
import { savedImages } from "./saved-images";
import { scheduled } from "./scheduled";
import { secretChats } from "./secret-chats";
import { sessions } from "./sessions";
import { sharedMusic } from "./shared-music";
import { soundPacks } from "./sound-packs";
import { sounds } from "./sounds";
import { stations } from "./stations";
import { stickerImport } from "./sticker-import";
import { stickers } from "./stickers";
import { themes } from "./themes";
import { tracks } from "./tracks";
import { translations } from "./translations";
import { uploads } from "./uploads";
import { vibe } from "./vibe";
import { vibeHistory } from "./vibe-history";
import { wall } from "./wall";
import { wallpapers } from "./wallpapers";
import { webapps } from "./webapps";

/** In this order: the first route that fits answers. */
export const resources: readonly Resource[] = [
  sessions,
  account,
  profiles,
  uploads,
  pictures,
  media,
  keyTransfer,
  themes,
  bugReports,
  liveText,
  sharedMusic, // fixed paths go before the names of playlists
  tracks,
  music,
  stations,
  stickers,
  stickerImport,
  people,
  chats,
  groups,
  secretChats,
  wallpapers,
  messages,
  history,
  translations,
  scheduled,
  channels,
  posts,
  wall,
  ideabox,
  ideas,
  inlineBots,
  bots,
  webapps,
  sounds,
  soundPacks,
  actions,
  savedImages,
  reports,
  vibeHistory, // a fixed path goes before the ids of people
  vibe,
  metrics,
  pets,
  live,
  calls,
  obs,
  // answers what no other resource does: always the last
  others,
];
