/*
 * Describes the requests for actions, vibe points, pets and ideas. Some refusals bring data that a
 * screen needs to correct itself, so several rows use `tells` to copy parts of the refused reply
 * onto the error. `stateWith` does this for the two ways of raising vibe, and the pet rows pick
 * their fields by hand. `saveAction` serves both creating and changing, depending on whether it
 * gets an id.
 */
import { DELETE, GET, operations, PATCH, POST, PUT, type Refusal } from "../operation";
import type {
  Action,
  IdeaAction,
  IdeaPage,
  IdeaReply,
  Pet,
  PetCareAction,
  PetCareResult,
  PetChanges,
  VibeHistory,
  VibeLevelSettings,
  VibeReason,
  VibeState,
} from "../records";

/** A refusal may bring the current state: the error hands it to the screen. */
const stateWith =
  (field: string) =>
  ({ reply }: Refusal) =>
    field in reply ? { state: reply } : {};

/**
 * An id leads to a PATCH of that action; null, undefined or an empty id leads to a POST that
 * creates one. The parentheses let both branches share the rest of the chain.
 */
const saveAction = (id: string | null | undefined, fields: Partial<Action>) =>
  (id ? PATCH`/actions/${id}/` : POST`/actions/`)
    .json(fields)
    .mayGive<Action>()
    .errorOr("Не удалось сохранить");

export const community = operations({
  getActions: () => GET`/actions/`.lists<Action>("actions").or(""),
  /** Hidden ones too, for administrators. */
  getAllActions: () => GET`/actions/`.ask({ all: 1 }).lists<Action>("actions").or(""),
  saveAction,

  getVibe: (profileId: string) => GET`/vibe/${profileId}/`.gives<VibeState>().or(""),
  // A refusal with `{ vibe: 12 }` puts `state: { vibe: 12 }` on the error, and one without that
  // field adds nothing. `stateWith` tests for the key and not its value, so `vibe: 0` counts as a
  // state too.
  raiseVibe: (profileId: string, anonymous = false) =>
    POST`/vibe/${profileId}/`
      .json({ anonymous })
      .mayGive<{ vibe: number }>()
      .errorOr("Не получилось")
      .tells(stateWith("vibe")),
  // The field here is `vibes`, not `vibe` as for a profile. It has to match the reply's key, or
  // the state wouldn't reach the error.
  raiseSavedVibe: (savedImageId: string) =>
    POST`/saved-images/${savedImageId}/vibe/`
      .mayGive<{ vibed: boolean; vibes: number }>()
      .errorOr("Не получилось")
      .tells(stateWith("vibes")),
  vibeHistory: () => GET`/vibe/history/`.gives<VibeHistory>().or("Не удалось загрузить историю вайба"),
  // `payload` becomes the body unchanged, so its keys must already be the server's names, such as
  // `template_id`.
  adjustVibe: (profileId: string, payload: { points: number; reason: string; template_id?: string | null }) =>
    POST`/vibe/${profileId}/adjust/`.json(payload).mayGive<{ vibe: number }>().errorOr("Не получилось"),
  getVibeLevels: () => GET`/vibe-levels/`.gives<VibeLevelSettings>().or(""),
  saveVibeLevels: (levels: VibeLevelSettings) =>
    PUT`/vibe-levels/`.json(levels).mayGive<VibeLevelSettings>().errorOr("Не удалось сохранить"),
  // Loading, saving and deleting templates are all typed to bring `items`, so a caller can take
  // its list from any of the three replies.
  getVibeReasons: () =>
    GET`/vibe-reasons/`.gives<{ items: VibeReason[] }>().or("Не удалось загрузить шаблоны"),
  saveVibeReason: (reason: Omit<VibeReason, "id">) =>
    POST`/vibe-reasons/`
      .json(reason)
      .mayGive<{ items: VibeReason[] }>()
      .errorOr("Не удалось сохранить шаблон"),
  deleteVibeReason: (id: string) =>
    DELETE`/vibe-reasons/`.json({ id }).gives<{ items: VibeReason[] }>().or("Не удалось удалить шаблон"),

  grantPet: (profileId: string, species: string) =>
    POST`/pets/grant/`.json({ profile_id: profileId, species }).picks<Pet>("pet").errorOr(""),
  // A refusal hands over the pet and the time of the next care under `nextCareAt`. Either is
  // undefined when the reply lacks it.
  carePet: (petId: string, action: PetCareAction) =>
    POST`/pets/${petId}/care/`
      .json({ action })
      .gives<PetCareResult>()
      .errorOr("Не получилось")
      .tells(({ reply }) => ({ pet: reply.pet, nextCareAt: reply.next_care_at })),
  /** A pet that is gone already is as good as deleted. */
  deleteMyPet: () => DELETE`/pets/mine/`.accepts(404).errorOr(""),
  // A refusal puts these three keys on the error even when the reply lacks them. Test their
  // values, not whether the keys exist.
  updateMyPet: (fields: PetChanges) =>
    PATCH`/pets/mine/`
      .json(fields)
      .picks<Pet>("pet")
      .errorOr("Не получилось")
      .tells(({ reply: { code, limit, pets } }) => ({ code, limit, pets })),
  sendPetHome: (petId: string) => POST`/pets/${petId}/home/`.picks<Pet>("pet").errorOr("Не получилось"),

  // `page` goes out as given, so the caller must know how the server counts pages; `size` is 20
  // unless set.
  getIdeas: (sort: string, page: number, size = 20) =>
    GET`/ideas/`.ask({ sort, page, size }).gives<IdeaPage>().or(""),
  createIdea: (text: string) => POST`/ideas/`.json({ text }).mayGive().errorOr("Не удалось отправить"),
  // The action is part of the path. Without a `value` the JSON body is just `{}`, as undefined
  // drops out.
  ideaAction: (id: string, action: IdeaAction, value?: unknown) =>
    POST`/ideas/${id}/${action}/`.json({ value }).mayGive<IdeaReply>().errorOr("Не получилось"),
});
