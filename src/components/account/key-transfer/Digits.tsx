/** Digits that are read from one screen to another. */
export const Digits = ({ children }: { children: string }) => (
  <p className="figures pl-[0.3em] text-center text-large font-semibold tracking-[0.3em] select-text">
    {children}
  </p>
);
