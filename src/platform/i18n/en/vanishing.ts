/** The ways in which deleted messages go. */
export default {
  Съели: "Eaten",
  Сломали: "Broken",
  Шредер: "Shredder",
  Замазывание: "Blacked out",
  "Надули и лопнули": "Blown up and popped",
  Сжигание: "Burnt",
  Растворение: "Dissolved",
};
