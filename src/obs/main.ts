/**
 * The page that broadcast software shows: the voices, cameras or the shared screen of a call, and nothing else. It
 * lives for days in browsers that are years old, so it is made of plain elements and has none of the client's code.
 */
import type { ObsSignal } from "@/stores/calls";
import { element } from "./face";
import { Media } from "./Media";
import { readOptions, wishesOf } from "./options";
import { type Frame, PageSocket } from "./PageSocket";
import { PeopleList } from "./PeopleList";
import { Receiver } from "./Receiver";
import { Stage } from "./Stage";
import { pickStatus, type Status } from "./status";
import { TEXTS } from "./texts";

const options = readOptions(location);
const wishes = wishesOf(options);
const texts = TEXTS[options.lang];
const pageId = Math.random().toString(36).slice(2) + Date.now().toString(36);
const box = (id: string): HTMLElement => document.getElementById(id)!;
document.documentElement.lang = options.lang;

/** The key in the link is no longer valid: the page changes no more. */
let isOver = false;

const media = new Media(options.view === "avatars" || options.view === "video", refresh);
const people = new PeopleList(box("people"));
const stage = new Stage(box("stage"), options, media.streamOf);
const receiver = new Receiver(pageId, wishes, {
  send: (data) => socket.send({ type: "signal", data }),
  attach: (stream) => media.attach(stream),
  dropped: () => media.clear(),
  changed: refresh,
});
const socket = new PageSocket(`${options.ws}/obs/`, {
  opened: () => socket.send({ type: "auth", key: options.key, page: pageId }),
  closed: refresh,
  frame: hear,
});

function hear({ type, data, ice_servers }: Frame): void {
  if (type === "auth_ok") {
    receiver.iceServers = (ice_servers as RTCIceServer[] | undefined) ?? [];
    receiver.forget();
    receiver.hello();
  } else if (type === "auth_error") end("badKey");
  else if (type === "revoked") end("revoked");
  else if (type === "signal") receiver.onSignal(data as Partial<ObsSignal> | null);
}

function end(text: Status["text"]): void {
  isOver = true;
  media.needClick = false;
  socket.end();
  receiver.forget();
  status({ text, isError: true });
}

function status(next: Status | null): void {
  const line = box("status");
  const text = next ? texts[next.text] : "";
  // replacing the button while it is pressed would lose the click
  if (line.hidden === !text && line.dataset.text === text) return;
  line.dataset.text = text;
  line.hidden = !text;
  line.classList.toggle("error", next?.isError === true);
  line.replaceChildren(element("dot"), text);
  if (!media.needClick) return;
  const button = document.createElement("button");
  button.textContent = texts.click;
  button.onclick = () => media.playAll();
  line.append(button);
}

function refresh(): void {
  if (!isOver) {
    status(
      pickStatus({
        needClick: media.needClick,
        isOnline: socket.isOpen,
        hasOwner: receiver.hasOwner,
        connection: receiver.state,
        streams: media.count,
        wantsVideo: wishes.video !== undefined,
        isSilent: receiver.isSilent,
      }),
    );
  }
  render();
}

function render(): void {
  const shown = receiver.roster.filter(({ id }) => options.peer === null || id === options.peer);
  if (options.view === "avatars") people.show(shown);
  else if (options.view) stage.show(shown);
}

function light(): void {
  media.tick();
  people.light(media.isSpeaking);
  stage.light(media.isSpeaking);
  requestAnimationFrame(light);
}

addEventListener("resize", render);
if (options.view === "avatars" || options.view === "video") light();
if (options.key) {
  socket.connect();
  refresh();
} else end("noKey");
