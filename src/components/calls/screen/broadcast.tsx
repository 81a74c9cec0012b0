/*
 * Gives the call to a streaming program and tells people who is doing so. The switch and its hint
 * follow broadcastState, while the chosen tab lives in the openSettings store and decides which
 * kind of link is copied. Who else broadcasts is read from flags in the call's media; the
 * resulting names feed both the notice in the call and the toast.
 */
import { Link2, Radio } from "lucide-react";
import { useEffect } from "react";
import { Segments } from "@/components/kit";
import { translate, useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import {
  broadcastState,
  copyBroadcastLink,
  isGroupCall,
  renewBroadcastLink,
  toggleBroadcast,
  useCalls,
} from "@/stores/calls";
import { useOwnProfile } from "@/stores/profile";
import { type BroadcastTab, openSettings, patchOpenSettings } from "./open-settings";
import { useCallPeople, useOthers } from "./people";
import { Setting } from "./Setting";

/**
 * Kept untranslated here; t is applied when a text is shown, so it follows the user's language.
 */
const HELP: Record<BroadcastTab, string> = {
  audio:
    "В OBS: Источники → «+» → Браузер, вставьте ссылку и включите «Управлять звуком через OBS». Ссылка на одного участника — отдельный ползунок в микшере. Свой микрофон в OBS можно не добавлять: ваш голос тоже идёт из звонка.",
  cam: "Камера и голос без интерфейса OVK, фон прозрачный: один участник — во всё окно, весь звонок — сеткой. Камера выключена — аватарка. Каждую ссылку — отдельным источником «Браузер», размер — как у сцены.",
  screen:
    "Демонстрация экрана во всё окно со звуком компьютера показывающего, без голосов и интерфейса OVK. «Кто показывает» — того, кто показывает сейчас; никто — источник прозрачный.",
};

function BroadcastLinks() {
  const t = useT();
  const { tab } = useStore(openSettings);
  const own = useOwnProfile();
  // useOthers leaves the user out, so the own entry is added at the end, with "me" as its id as
  // long as there is no profile.
  const people = [...useOthers(), { id: own?.id ?? "me", name: t("Я") }];
  // For sound alone copyBroadcastLink gets null; the other two tabs are passed on as they are.
  const view = tab === "audio" ? null : tab;
  const all = tab === "screen" ? t("Ссылка: кто показывает экран") : t("Ссылка: весь звонок");
  // A null id stands for no single person: the whole call, or on the screen tab whoever is
  // showing.
  const link = (id: string | null, text: string) => (
    <li key={id}>
      <button
        type="button"
        onClick={() => void copyBroadcastLink(id, view)}
        className="press flex w-full items-center gap-2 rounded-control px-2 py-1.5 text-left text-row hover:bg-ink/5"
      >
        <Link2 size={16} aria-hidden className="shrink-0 opacity-60" />
        <span className="min-w-0 truncate">{text}</span>
      </button>
    </li>
  );
  return (
    <div className="grid gap-2 pb-2.5">
      <Segments<BroadcastTab>
        label={t("Что передавать в OBS")}
        value={tab}
        options={[
          ["audio", t("Звук")],
          ["cam", t("Видео")],
          ["screen", t("Экран")],
        ]}
        onValueChange={(next) => patchOpenSettings({ tab: next })}
      />
      <ul>
        {link(null, all)}
        {people.map(({ id, name }) => link(id, t("Ссылка: {name}", { name })))}
      </ul>
      <p className="text-small text-muted-foreground">{t(HELP[tab])}</p>
      <button
        type="button"
        onClick={() => void renewBroadcastLink()}
        className="touch-area justify-self-start text-left text-small underline"
      >
        {t("Новая ссылка (прежние перестанут работать)")}
      </button>
    </div>
  );
}

/** Gives the call to a streaming program: the switch, and the links that go into the program. */
export function BroadcastSetting() {
  const t = useT();
  const { isOn, pages } = useStore(broadcastState);
  const hint = () => {
    // Connected pages go before the switch: with 2 pages the hint names 2 sources, and only with
    // none does isOn choose between waiting and the general explanation.
    if (pages > 0) return t("Звонок идёт в OBS: источников — {n}", { n: pages });
    return isOn
      ? t("Ждём OBS: добавьте ссылку как источник «Браузер»")
      : t(
          "Звук и видео звонка — в OBS или другую программу для стримов. Участники увидят, что звонок транслируется",
        );
  };
  return (
    <div>
      <Setting
        label={t("Трансляция в OBS")}
        hint={hint()}
        icon={<Radio size={18} aria-hidden className={isOn ? "text-[#ff3b30]" : "opacity-60"} />}
        checked={isOn}
        onCheckedChange={toggleBroadcast}
      />
      <BroadcastLinks />
    </div>
  );
}

/** The names of the others who broadcast this call. */
function useBroadcasters(): string {
  // The two selectors exclude each other: in a group's call this one gives null, in a call of two
  // the next one does. So the names come from one source at a time.
  const peer = useCalls((call) => (!isGroupCall(call) && call.pair.media?.peerObs ? call.pair.peer : null));
  const peers = useCalls((call) => (isGroupCall(call) ? call.group.media?.peers : null));
  // The map's keys are the peers' ids. With obs set for anna but not for boris, only anna is
  // looked up.
  const people = useCallPeople(Object.keys(peers ?? {}).filter((id) => peers?.[id]?.obs));
  // One text such as "Анна, Борис" instead of a list: effects can compare it by value, and an
  // empty text means nobody.
  return [...(peer ? [peer] : []), ...people].map(({ name }) => name).join(", ");
}

/** Who broadcasts this call, for as long as they do; empty when nobody does. */
export function useBroadcastNotice(): string {
  const t = useT();
  const { isOn } = useStore(broadcastState);
  const name = useBroadcasters();
  // The own broadcast goes first: when others broadcast as well, their names aren't shown here.
  if (isOn) return t("Вы транслируете звонок в OBS");
  return name && t("{name} транслирует звонок", { name });
}

/** Also tells users who have folded the call away. */
export function BroadcastToast() {
  const name = useBroadcasters();
  // Runs again only when the text of names changes. A second person joining turns "Анна" into
  // "Анна, Борис" and brings another toast; when the last one stops, the text is empty and nothing
  // is said.
  useEffect(() => {
    // not before everybody's name has been fetched
    if (name && !name.includes("…")) toast(translate("{name} транслирует звонок", { name }));
  }, [name]);
  return null;
}
