/** The English texts of all features as one table; a key that stands in two files fails the check. */
const features = import.meta.glob<Record<string, string>>(["./*.ts", "!./index.ts"], {
  eager: true,
  import: "default",
});

export default new Map(Object.values(features).flatMap(Object.entries<string>));
