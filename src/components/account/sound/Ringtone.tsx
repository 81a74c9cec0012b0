/*
 * Shows the current ringtone as a settings row and opens either a sheet of built-in sounds or the
 * sound catalogue. One state value says which of the two is open, so they never show together. A
 * tap in the sheet both plays the sound and saves it while the sheet stays open; a pick in the
 * catalogue closes the picker first and then saves. The choice itself comes in from outside, and
 * its catalogue name is looked up asynchronously for it.
 */
import { Check, Music2, Phone } from "lucide-react";
import { useEffect, useState } from "react";
import { SettingsCard, SettingsRow, Sheet } from "@/components/kit";
import { SoundPicker } from "@/components/stickers/sounds";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { changeSetting } from "@/stores/profile";
import {
  previewRingtone,
  RINGTONES,
  resolveRingtoneUrl,
  ringtoneLabel,
  ringtoneName,
  ringtoneOf,
  soundIdOf,
} from "@/stores/ringtones";

/** The catalogue's name for a choice: undefined until it has answered, null when it has none. */
function useRingtoneName(choice: string): string | null | undefined {
  // The name is stored with the choice it was looked up for, so that the result can be checked
  // against the current choice on each render.
  const [found, setFound] = useState<{ choice: string; name: string | null }>();
  useEffect(() => {
    let isWanted = true;
    // A lookup that finds nothing is stored as null, which keeps "no name" apart from "no answer
    // yet".
    const show = (name?: string) => isWanted && setFound({ choice, name: name ?? null });
    // A failed lookup ends like one without a name: show() stores null, and the label stops
    // waiting.
    ringtoneName(choice).then(show, () => show());
    return () => {
      isWanted = false;
    };
  }, [choice]);
  // Right after a change from one choice to another, the state still holds the earlier name. The
  // comparison turns that into undefined until the new answer is in.
  return found?.choice === choice ? found.name : undefined;
}

/** Lets a ringtone be heard, one at a time, for as long as this is shown. */
function useRingtonePreview(): (choice: string) => void {
  const [heard, setHeard] = useState<{ choice: string } | null>(null);
  useEffect(() => {
    // Nothing has been tapped yet, so opening the sheet plays nothing.
    if (!heard) return;
    let isWanted = true;
    // Does nothing until a sound has started, so the cleanup can call it at any moment.
    let stop = () => {};
    void resolveRingtoneUrl(heard.choice).then((url) => {
      // The address may arrive after another tap or after the sheet has gone; starting then would
      // leave a sound that no cleanup stops.
      if (isWanted) stop = previewRingtone(url);
    });
    // React runs this before the effect for the next tap and on unmount. That is what keeps
    // previews to one at a time and ends them with the sheet.
    return () => {
      isWanted = false;
      stop();
    };
  }, [heard]);
  // a new object each time: a second tap on the same one starts it again
  return (choice) => setHeard({ choice });
}

/** What calls ring with, and the ways to another sound. */
export function Ringtone({ choice }: { choice: string }) {
  const t = useT();
  const name = useRingtoneName(choice);
  const [open, setOpen] = useState<"sheet" | "catalogue" | null>(null);
  const close = () => setOpen(null);
  const choose = async (next: string, nextName: string) => {
    // Success is announced only once the setting is reported as saved; with another result this
    // shows no toast.
    if ((await changeSetting("ringtone", next)) === "saved") {
      // Uses the name handed in with the tap, because the looked-up one may still belong to the
      // previous choice.
      toast.success(t("Звонок: {name}", { name: nextName }));
    }
  };
  return (
    <SettingsCard>
      <SettingsRow
        icon={Phone}
        label={t("Звук звонка")}
        hint={ringtoneLabel(choice, name ?? undefined)}
        onClick={() => setOpen("sheet")}
      />
      {open === "sheet" && (
        <RingtoneSheet
          choice={choice}
          name={name}
          onChoose={(next, nextName) => void choose(next, nextName)}
          onCatalogue={() => setOpen("catalogue")}
          onClose={close}
        />
      )}
      {open === "catalogue" && (
        <SoundPicker
          title={t("Звук звонка")}
          // the catalogue has no built-in ringtones: when one of them is chosen, no sound is marked
          current={soundIdOf(choice)}
          none={ringtoneLabel("")}
          onPick={(sound) => {
            // The picker goes away at once and doesn't wait for the setting to be saved.
            close();
            void choose(sound ? ringtoneOf(sound.id) : "", sound?.name ?? ringtoneLabel(""));
          }}
          onClose={close}
        />
      )}
    </SettingsCard>
  );
}

interface RingtoneSheetProps {
  choice: string;
  name: string | null | undefined;
  onChoose: (choice: string, name: string) => void;
  onCatalogue: () => void;
  onClose: () => void;
}

function RingtoneSheet({ choice, name, onChoose, onCatalogue, onClose }: RingtoneSheetProps) {
  const t = useT();
  const play = useRingtonePreview();
  // False for a catalogue sound, in which case the last row carries the check mark and the name
  // instead of the invitation to browse.
  const isBuiltIn = RINGTONES.some(({ id }) => id === choice);
  // Three cases: null gives the general label, undefined shows "…" while the lookup runs, and a
  // string is shown as the catalogue's name.
  const ofCatalogue = name === null ? ringtoneLabel(choice) : t("Из каталога: {name}", { name: name ?? "…" });
  const mark = <Check size={20} aria-hidden className="shrink-0 text-primary" />;
  return (
    <Sheet title={t("Звук звонка")} icon={Phone} onClose={onClose}>
      <SettingsCard className="-mx-4 bg-transparent shadow-none">
        {RINGTONES.map((ringtone) => (
          <SettingsRow
            key={ringtone.id}
            label={ringtone.name}
            pressed={ringtone.id === choice}
            trailing={ringtone.id === choice ? mark : null}
            onClick={() => {
              // Plays straight from the tap, without waiting for the save that follows.
              play(ringtone.id);
              onChoose(ringtone.id, ringtone.name);
            }}
          />
        ))}
        <SettingsRow
          icon={Music2}
          label={isBuiltIn ? t("Выбрать из каталога звуков…") : ofCatalogue}
          trailing={isBuiltIn ? undefined : mark}
          onClick={onCatalogue}
        />
      </SettingsCard>
      <p className="text-small text-muted-foreground">
        {t(
          "Тап по варианту — короткий прослух. На телефоне звонит система, этот звук — для веб-версии и компьютера.",
        )}
      </p>
    </Sheet>
  );
}
