/*
 * Shows the pet's name beside its mood and lets the owner change it in a small form. One piece of
 * state, `draft`, decides whether the form is there and holds its text. Submitting trims the draft
 * and saves it through `ShownPet`; the form closes on success and keeps the text on failure.
 */
import { PawPrint, Pencil } from "lucide-react";
import { type ReactNode, useRef, useState } from "react";
import { Button, IconButton, Input } from "@/components/kit";
import { isTouchFirst } from "@/platform/host";
import { useT } from "@/platform/i18n";
import { toastFailure } from "@/platform/toast";
import type { Pet } from "@/server/api/records";
import type { ShownPet } from "./ShownPet";

/**
 * Enforced by the input as one types, so outer spaces count although saving trims them.
 */
const LONGEST_NAME = 40;

interface PetNameProps {
  pet: Pet;
  name: string;
  state: ShownPet;
  own: boolean;
  /** How the pet feels. */
  children: ReactNode;
}

/** The pet's name; its owner is asked for one as long as it has none. */
export function PetName({ pet, name, state, own, children }: PetNameProps) {
  const t = useT();
  // null means the form is closed, while "" is an open, empty field. It starts open only for the
  // owner of a nameless pet.
  const [draft, setDraft] = useState<string | null>(() => (own && !pet.name ? "" : null));
  // true once the owner has asked for the field: one that opened by itself must not bring up a phone's keyboard
  const [hasAsked, setAsked] = useState(false);
  // A ref changes at once, whereas state would reach `save` only with the next render, so a quick
  // second submit is stopped here.
  const isSaving = useRef(false);
  const save = async () => {
    // "  Мурка " is saved as "Мурка"; a draft of spaces becomes empty and is not sent.
    const wanted = draft?.trim();
    if (!wanted || isSaving.current) return;
    isSaving.current = true;
    try {
      await state.save({ name: wanted });
      // Skipped when saving throws, so the owner can try again without retyping.
      setDraft(null);
    } catch (error) {
      toastFailure(error, "Не получилось");
    } finally {
      // Runs after a failure too, or no later attempt would get past the check above.
      isSaving.current = false;
    }
  };
  return (
    <>
      <div className="flex flex-wrap items-center gap-2.5 px-4 pt-3">
        <span className="flex min-w-0 flex-[1_1_8rem] items-center gap-2.5">
          <PawPrint size={20} className="shrink-0 text-pet" />
          <span className="min-w-0 truncate text-row font-semibold">{name}</span>
          {own && draft === null && (
            <IconButton
              label={t("Переименовать")}
              onClick={() => {
                // Set together with the draft, so the field already has its right to focus when it
                // mounts.
                setAsked(true);
                setDraft(pet.name);
              }}
              className="-mx-1.5 size-8 text-muted-foreground"
            >
              <Pencil size={15} />
            </IconButton>
          )}
        </span>
        {children}
      </div>
      {draft !== null && (
        <form
          className="flex items-center gap-2 px-4 pt-3"
          onSubmit={(event) => {
            // Keeps the browser from submitting the form itself, which would load the page anew.
            event.preventDefault();
            void save();
          }}
        >
          <Input
            autoFocus={hasAsked || !isTouchFirst()}
            value={draft}
            maxLength={LONGEST_NAME}
            placeholder={t("Как назовёте?")}
            aria-label={t("Как назовёте?")}
            onChange={({ target }) => setDraft(target.value)}
            onKeyDown={(event) => {
              // A nameless pet's form can't be dismissed with Escape; it stays until a name is
              // saved.
              if (event.key !== "Escape" || !pet.name) return;
              event.preventDefault(); // or a phone's back button would also leave the page
              setDraft(null);
            }}
            className="min-w-0 flex-1"
          />
          <Button type="submit" disabled={!draft.trim()} className="min-h-10 py-1">
            {t("Готово")}
          </Button>
        </form>
      )}
    </>
  );
}
