/** Texts that only the server spells out: the levels of vibe in the sample data. */
export default {
  Искра: "불씨",
  Огонёк: "불꽃",
  "Душа компании": "분위기 메이커",
  Маяк: "등대",
  Сверхновая: "초신성",
};
