/** What every screen draws pets with. It brings the packs along: only for code that comes late itself. */
export { CoatSwatches } from "./CoatSwatches";
export { PetAnimation } from "./PetAnimation";
export { PetStage } from "./PetStage";
export { SexSwitch } from "./SexSwitch";
export { PetTaps } from "./taps";
export { nameOfPet, tellFed, tellStroked } from "./words";
