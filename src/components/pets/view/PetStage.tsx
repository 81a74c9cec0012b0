import { PetAnimation, type PetAnimationProps } from "./PetAnimation";

/** A pet with a shadow under its feet. */
export const PetStage = (props: PetAnimationProps) => (
  <span className="relative block">
    <span aria-hidden className="absolute inset-x-[16%] bottom-[13.5%] h-[7%] rounded-[50%] bg-black/10" />
    <PetAnimation {...props} className="relative" />
  </span>
);
