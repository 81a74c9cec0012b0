/**
 * Renders nothing, whatever it is given.
 */
export default function Location() {
  return null;
}
