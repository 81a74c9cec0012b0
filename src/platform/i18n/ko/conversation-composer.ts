/** Where one writes. */
export default {
  "Не отвечать": "답장 취소",
};
