/**
 * Puts a value into a map that keeps only so many: it is the newest by then, and those used longest ago go. A value
 * that was read and should stay is put in again.
 */
export function keepRecent<Key, Value>(
  map: Map<Key, Value>,
  key: Key,
  value: Value,
  most: number,
  drop?: (value: Value, key: Key) => void,
): void {
  map.delete(key);
  map.set(key, value);
  for (const [oldest, held] of map) {
    if (map.size <= most) return;
    map.delete(oldest);
    drop?.(held, oldest);
  }
}
