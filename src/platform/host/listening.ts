/** Undoes a phone's subscription, also when it only stands after the undo. A refused one leaves nothing to undo. */
export function listenToPhone(
  subscription: Promise<{ remove(): Promise<void> | void }> | undefined,
): () => void {
  subscription?.catch(() => {});
  return () => void subscription?.then((listener) => listener.remove()).catch(() => {});
}
