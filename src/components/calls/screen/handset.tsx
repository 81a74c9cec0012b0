import { Phone } from "lucide-react";

/** A handset as on every telephone: lifted for yes, put down for no. */
export const LiftedHandset = ({ size }: { size: number }) => (
  <Phone size={size} fill="currentColor" strokeWidth={0} aria-hidden />
);
export const LaidHandset = ({ size }: { size: number }) => (
  <Phone size={size} fill="currentColor" strokeWidth={0} className="rotate-[135deg]" aria-hidden />
);
