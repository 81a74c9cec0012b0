/** Where one writes. */
export default {
  "Не отвечать": "Cancel reply",
};
