/** The client's mark, large and pale, behind screens that stand alone: a rounded triangle with its eye, and a circle. */
export function Backdrop() {
  return (
    <div aria-hidden className="absolute inset-0 -z-10 overflow-clip">
      <svg
        viewBox="0 0 200 190"
        className="absolute -top-[min(14vw,110px)] -right-[min(30vw,150px)] w-[min(125vw,660px)] rotate-12 opacity-70"
      >
        <path
          d="M45 42h110l-55 95z"
          strokeWidth="64"
          strokeLinejoin="round"
          className="fill-accent-soft stroke-accent-soft"
        />
        <circle cx="100" cy="72" r="24" className="fill-background" />
      </svg>
      <span className="absolute -bottom-[min(34vw,220px)] -left-[min(30vw,170px)] size-[min(95vw,520px)] rounded-pill bg-ink/4" />
    </div>
  );
}
