/*
 * Holds four ready sets of measures for a theme's shape, as plain data without logic.
 */
import type { ThemeShape } from "../../src/server/api/records";

export const flat: ThemeShape = {
  style: "flat",
  radius: 12,
  radiusField: 10,
  borderWidth: 1,
  shadowOffset: 0,
  iconStroke: 1.5,
  rowCards: false,
  floatingNav: false,
};

/**
 * The only set with a shadow offset, and the one with the thickest border.
 */
export const outlined: ThemeShape = {
  style: "outlined",
  radius: 10,
  radiusField: 8,
  borderWidth: 2,
  shadowOffset: 3,
  iconStroke: 2,
  rowCards: true,
  floatingNav: true,
};

/**
 * The only set whose `radiusField` exceeds its `radius`.
 */
export const glass: ThemeShape = {
  style: "glass",
  radius: 16,
  radiusField: 18,
  borderWidth: 1,
  shadowOffset: 0,
  iconStroke: 1.75,
  rowCards: true,
  floatingNav: true,
};

export const soft: ThemeShape = {
  style: "soft",
  radius: 20,
  radiusField: 20,
  borderWidth: 1,
  shadowOffset: 0,
  iconStroke: 1.75,
  rowCards: false,
  floatingNav: true,
};
