import { Check, House, PawPrint, Pencil, Trash2, Utensils } from "lucide-react";
import { type ReactNode, useEffect, useRef, useState } from "react";
import {
  Avatar,
  askConfirm,
  Button,
  Chip,
  IconButton,
  Input,
  SettingsCard,
  SettingsRow,
} from "@/components/kit";
import {
  CoatSwatches,
  nameOfPet,
  PetAnimation,
  PetTaps,
  SexSwitch,
  tellFed,
  tellStroked,
} from "@/components/pets/view";
import { after, every } from "@/platform/cleanup";
import { currentLanguage, translate, useT } from "@/platform/i18n";
import { navigate } from "@/platform/links";
import { useStore } from "@/platform/store";
import { toast, toastFailure } from "@/platform/toast";
import type { Pet, PetCareAction, PetChanges } from "@/server/api/records";
import {
  bySex,
  getLoadedPetPack,
  localText,
  type PetPack,
  petMoodBadge,
  playPetTapSound,
  poseForMood,
  resolvePetAccessories,
  warmPetAudio,
} from "@/stores/pet-packs";
import { formatNextCare } from "./countdown";
import { ShownPet } from "./ShownPet";

const LONGEST_NAME = 40;
const SHOWN_CARERS = 6;
const EAT_MS = 3000;
const PURR_MS = 2600;
const SCALE = 0.62;

export interface PetCardProps {
  profileId: string;
  /** On the user's own profile, who may change the pet. */
  own?: boolean;
  /** Hears of the user's new score after each care. */
  onVibe?: (vibe: number) => void;
}

/** Another person's card is another card: late answers stay with their own. */
export default function PetCard(props: PetCardProps) {
  return <OnePetCard key={props.profileId} {...props} />;
}

const fail = (error: unknown) => toastFailure(error, "Не получилось");

function OnePetCard({ profileId, own = false, onVibe }: PetCardProps) {
  const [state] = useState(() => new ShownPet(profileId, own));
  const pet = useStore(state.shown);
  useEffect(() => void state.load(), [state]);
  if (pet) return <Card pet={pet} state={state} own={own} onVibe={onVibe} />;
  return pet === null && own ? <NoPet /> : null;
}

function NoPet() {
  const t = useT();
  return (
    <SettingsCard className="grid justify-items-center gap-1 px-5 py-6 text-center">
      <span className="mb-1 grid size-12 place-items-center rounded-pill bg-pet/14 text-pet">
        <PawPrint size={24} />
      </span>
      <p className="text-row font-semibold">{t("Питомца пока нет")}</p>
      <p className="text-small text-muted-foreground">{t("Выберите, кто будет жить с вами в чатах")}</p>
      <Button className="mt-3" onClick={() => navigate("/profile/pets")}>
        {t("Добавить питомца")}
      </Button>
    </SettingsCard>
  );
}

/** A pose for a while, in place of that of the mood. */
function usePassingPose() {
  const [passing, setPassing] = useState<string | null>(null);
  const [timer] = useState({ stop: () => {} });
  useEffect(() => () => timer.stop(), [timer]);
  const show = (pose: string, ms: number) => {
    timer.stop();
    setPassing(pose);
    timer.stop = after(ms, () => setPassing(null));
  };
  return { passing, show };
}

interface CardProps {
  pet: Pet;
  state: ShownPet;
  own: boolean;
  onVibe?: (vibe: number) => void;
}

function Card({ pet, state, own, onVibe }: CardProps) {
  const t = useT();
  const { species, sex, mood, color, accessories, level } = pet;
  const [pack, setPack] = useState(() => getLoadedPetPack(species));
  const { passing, show } = usePassingPose();
  const [taps] = useState(() => new PetTaps());
  useEffect(() => taps.stop, [taps]);
  useEffect(warmPetAudio, []);
  const [, redraw] = useState(0);
  useEffect(() => every(60_000, () => redraw((minutes) => minutes + 1)), []);
  const isCaring = useStore(state.isCaring);
  const name = nameOfPet(pet);
  const badge = petMoodBadge(mood, sex);

  const care = async (action: PetCareAction, quiet = false): Promise<Pet | null> => {
    try {
      const result = await state.care(action);
      if (!result) return null;
      onVibe?.(result.vibe);
      if (action === "feed") tellFed(result.pet, result.vibe_gain);
      else if (!quiet) {
        const text = bySex(sex, "{name} доволен — +{n} к вайбу", "{name} довольна — +{n} к вайбу");
        toast.success(translate(text, { name, n: result.vibe_gain }));
      }
      return result.pet;
    } catch (error) {
      if (!quiet) fail(error);
      return null;
    }
  };
  const onTap = (at: number) =>
    taps.tap(at, {
      touch() {
        playPetTapSound(pack);
        show("purr", PURR_MS);
      },
      stroke: async () => {
        const stroked = await care("pet", true);
        if (stroked) tellStroked(stroked);
      },
      feed() {
        show("eat", EAT_MS);
        void care("feed");
      },
    });

  return (
    <SettingsCard className="pb-4">
      <Head pet={pet} name={name} state={state} own={own}>
        <span
          className="shrink-0 rounded-pill px-2.5 py-0.5 text-tiny font-semibold"
          style={{ color: badge.color, background: `color-mix(in srgb, ${badge.color} 16%, transparent)` }}
        >
          {t(badge.label)}
        </span>
      </Head>
      <div className="grid gap-3 px-4">
        <button
          type="button"
          aria-label={t("Погладить {name}", { name })}
          // a held key repeats itself
          onKeyDown={(event) => event.repeat && event.preventDefault()}
          onClick={({ timeStamp }) => onTap(timeStamp)}
          className="mx-auto block touch-manipulation rounded-card"
        >
          <PetAnimation
            species={species}
            pose={passing ?? poseForMood(mood)}
            coat={color}
            sex={sex}
            acc={accessories}
            scale={SCALE}
            onPack={setPack}
          />
        </button>
        <div
          role="img"
          aria-label={t("Состояние: {n}%", { n: level })}
          className="h-1.5 overflow-hidden rounded-pill bg-ink/10"
        >
          <span
            className="block h-full rounded-pill transition-[width]"
            style={{ width: `${Math.min(100, Math.max(3, level))}%`, background: badge.color }}
          />
        </div>
        <div className="flex flex-wrap gap-2">
          <Button
            variant="secondary"
            className="flex-1"
            disabled={isCaring || !pet.can_care}
            onClick={async () => (await care("feed")) && show("eat", EAT_MS)}
          >
            <Utensils size={17} />
            {t("Покормить")}
          </Button>
          <Button
            variant="secondary"
            className="flex-1"
            disabled={isCaring || !pet.can_care}
            onClick={async () => {
              playPetTapSound(pack);
              if (await care("pet")) show("purr", PURR_MS);
            }}
          >
            <PawPrint size={17} />
            {t("Погладить")}
          </Button>
        </div>
        <CareNote pet={pet} />
      </div>
      {own && <OwnersPart pet={pet} pack={pack} name={name} state={state} />}
    </SettingsCard>
  );
}

function CareNote({ pet: { can_care, next_care_at, today } }: { pet: Pet }) {
  const t = useT();
  const when = formatNextCare(next_care_at);
  const text = can_care
    ? t("Одно действие в сутки — и +1 к вайбу")
    : when
      ? t("Сегодня вы уже ухаживали — снова {when}", { when })
      : t("Сегодня вы уже ухаживали");
  return (
    <div className="grid justify-items-center gap-2 text-center text-small text-muted-foreground">
      <p>{text}</p>
      {today?.length > 0 && (
        <div className="flex items-center gap-2">
          <span className="flex -space-x-1.5">
            {today.slice(0, SHOWN_CARERS).map(({ who, at }) => (
              <span key={`${who.id} ${at}`} title={who.username} className="rounded-avatar ring-2 ring-card">
                <Avatar id={who.id} avatarUrl={who.avatar_url} className="size-6" />
              </span>
            ))}
          </span>
          {t("Сегодня ухаживали: {n}", { n: today.length })}
        </div>
      )}
    </div>
  );
}

interface HeadProps {
  pet: Pet;
  name: string;
  state: ShownPet;
  own: boolean;
  /** How the pet feels. */
  children: ReactNode;
}

/** The pet's name; its owner is asked for one as long as it has none. */
function Head({ pet, name, state, own, children }: HeadProps) {
  const t = useT();
  const [draft, setDraft] = useState<string | null>(() => (own && !pet.name ? "" : null));
  const isSaving = useRef(false);
  const save = async () => {
    const wanted = draft?.trim();
    if (!wanted || isSaving.current) return;
    isSaving.current = true;
    try {
      await state.save({ name: wanted });
      setDraft(null);
    } catch (error) {
      fail(error);
    } finally {
      isSaving.current = false;
    }
  };
  return (
    <>
      <div className="flex items-center gap-2.5 px-4 pt-3">
        <PawPrint size={20} className="shrink-0 text-pet" />
        <span className="min-w-0 truncate text-row font-semibold">{name}</span>
        {own && draft === null && (
          <IconButton
            label={t("Переименовать")}
            onClick={() => setDraft(pet.name)}
            className="-mx-1.5 size-8 text-muted-foreground"
          >
            <Pencil size={15} />
          </IconButton>
        )}
        <span className="flex-1" />
        {children}
      </div>
      {draft !== null && (
        <form
          className="flex gap-2 px-4 pt-3"
          onSubmit={(event) => {
            event.preventDefault();
            void save();
          }}
        >
          <Input
            autoFocus
            value={draft}
            maxLength={LONGEST_NAME}
            placeholder={t("Как назовёте?")}
            aria-label={t("Как назовёте?")}
            onChange={({ target }) => setDraft(target.value)}
            onKeyDown={(event) => {
              if (event.key !== "Escape" || !pet.name) return;
              event.stopPropagation();
              setDraft(null);
            }}
            className="min-w-0 flex-1"
          />
          <Button type="submit" disabled={!draft.trim()}>
            {t("Готово")}
          </Button>
        </form>
      )}
    </>
  );
}

interface OwnersPartProps {
  pet: Pet;
  pack: PetPack | null;
  name: string;
  state: ShownPet;
}

/** What only the owner decides. */
function OwnersPart({ pet, pack, name, state }: OwnersPartProps) {
  const t = useT();
  const language = currentLanguage();
  const sex = pet.sex || "m";
  const coat = pet.color || pack?.defaultCoat || "";
  const worn = pack ? resolvePetAccessories(pack, { sex, acc: pet.accessories }) : [];
  const wearable = Object.entries(pack?.accessories ?? {}).filter(
    ([, one]) => !one.sex || one.sex.includes(sex),
  );
  const restyle = (changes: PetChanges) => void state.restyle(changes).catch(fail);
  const toggle = (id: string) => {
    const slotOf = (one: string) => pack?.accessories?.[one]?.slot;
    const accessories = worn.includes(id)
      ? worn.filter((one) => one !== id)
      : [...worn.filter((one) => slotOf(one) !== slotOf(id)), id];
    restyle({ accessories });
  };
  const sendHome = async () => {
    try {
      await state.save({ chat_id: null });
      toast.success(translate(bySex(sex, "{name} ушёл домой", "{name} ушла домой"), { name }));
    } catch (error) {
      fail(error);
    }
  };
  const remove = async () => {
    const question = t("{name} будет скучать по вам. Удалить питомца насовсем?", { name });
    if (!(await askConfirm(question, { ok: t("Удалить"), danger: true }))) return;
    try {
      await state.delete();
      const text = bySex(sex, "{name} ушёл. Мы тоже будем скучать", "{name} ушла. Мы тоже будем скучать");
      toast.success(translate(text, { name }));
    } catch (error) {
      fail(error);
    }
  };
  return (
    <>
      {pack?.sexes && pack.sexes.length > 1 && (
        <Choice label={t("Пол")}>
          <SexSwitch
            sexes={pack.sexes}
            value={sex}
            onChange={(next) => next !== sex && restyle({ sex: next, accessories: null })}
          />
        </Choice>
      )}
      {wearable.length > 0 && (
        <Choice label={t("Украшения")}>
          <div className="flex flex-wrap gap-2">
            {wearable.map(([id, { name: label }]) => (
              <Chip key={id} chosen={worn.includes(id)} onClick={() => toggle(id)}>
                {worn.includes(id) && <Check size={14} strokeWidth={3} />}
                {localText(label, language) ?? id}
              </Chip>
            ))}
          </div>
        </Choice>
      )}
      {pack && Object.keys(pack.coats).length > 1 && (
        <Choice label={t("Окрас")}>
          <CoatSwatches pack={pack} value={coat} onPick={(color) => color !== coat && restyle({ color })} />
        </Choice>
      )}
      <div className="mt-3 divided border-t border-divider">
        <SettingsRow
          label={t("Вид")}
          value={localText(pack?.name, language)}
          onClick={() => navigate("/profile/pets")}
        />
        {pet.chat_id ? (
          <SettingsRow
            label={t("Сейчас в чате: {title}", { title: pet.chat?.title || t("Чат") })}
            hint={t("Его видят все в этом чате — спит на сообщениях, царапает их, если голоден")}
            trailing={
              <Button variant="secondary" size="small" onClick={() => void sendHome()}>
                <House size={15} />
                {t("Домой")}
              </Button>
            }
          />
        ) : (
          <SettingsRow label={t("Сейчас дома")} hint={t("Позвать в чат — в меню чата: «Позвать питомца»")} />
        )}
        <SettingsRow
          icon={Trash2}
          danger
          label={t("Удалить питомца")}
          onClick={() => void remove()}
          trailing={null}
        />
      </div>
    </>
  );
}

const Choice = ({ label, children }: { label: string; children: ReactNode }) => (
  <div className="px-4 pt-4">
    <p className="pb-2 text-small font-medium text-muted-foreground">{label}</p>
    {children}
  </div>
);
