/** Texts that only the server spells out: the levels of vibe in the sample data. */
export default {
  Искра: "Spark",
  Огонёк: "Flame",
  "Душа компании": "Life of the party",
  Маяк: "Beacon",
  Сверхновая: "Supernova",
};
