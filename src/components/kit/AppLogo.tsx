/** The client's mark, drawn: as a picture it would lie in memory three times larger than it is shown. Same as logo.svg. */
export const AppLogo = ({ className }: { className?: string }) => (
  <svg viewBox="0 0 256 256" role="img" aria-label="OVK" className={className}>
    <rect width="256" height="256" rx="72" fill="#2F5B53" />
    <path d="M79 86h98l-49 85z" fill="#C7F964" stroke="#C7F964" strokeWidth="44" strokeLinejoin="round" />
    <circle cx="128" cy="112" r="21" fill="#2F5B53" />
  </svg>
);
