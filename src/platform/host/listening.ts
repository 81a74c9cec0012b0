/**
 * Ends a phone's subscription, also when it is undone before the phone has confirmed it. A refused subscription leaves
 * nothing to undo.
 */
export function listenToPhone(
  subscription: Promise<{ remove(): Promise<void> | void }> | undefined,
): () => void {
  subscription?.catch(() => {});
  return () => void subscription?.then((listener) => listener.remove()).catch(() => {});
}
