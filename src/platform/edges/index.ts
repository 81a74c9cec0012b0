/**
 * What stands at the page's edges and floats over it. Bars, headers and composers publish here how much room they take:
 * for style sheets in "--player-top", "--player-h", "--call-h", "--mint-nav-space" and "--compose-h", for scripts
 * through `coveredOf`. `standClear` moves floating elements so that they don't cover each other.
 */
export { keepNavRoom, publishBar, WITHOUT_NAV } from "./bars";
export { standClear, standing } from "./clear";
export { coveredOf, coverWindow } from "./covered";
export { publishHeader } from "./headers";
