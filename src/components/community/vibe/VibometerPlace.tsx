/** Keeps the widget's room until its code is there, so that nothing below it jumps. */
export const VibometerPlace = ({ own }: { own?: boolean }) => (
  <div aria-hidden className={own ? "plate h-[120px] shrink-0" : "plate h-[164px] shrink-0"} />
);
