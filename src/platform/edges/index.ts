/**
 * What stands at the page's edges and floats over it. Bars, headers and composers say here what room they take: for
 * style sheets in "--player-top", "--player-h", "--call-h", "--mint-nav-space" and "--compose-h", for scripts through
 * `coveredOf`. What floats makes way for them, and for whatever is more in need of its place: `standClear`.
 */
export { keepNavRoom, publishBar, WITHOUT_NAV } from "./bars";
export { standClear, standing } from "./clear";
export { coveredOf, coverWindow } from "./covered";
export { publishHeader } from "./headers";
