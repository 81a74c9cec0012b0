/** The sheet itself takes the focus: in a field it would call the phone's keyboard. */
export function focusSheet(event: Event): void {
  event.preventDefault();
  (event.currentTarget as HTMLElement).focus({ preventScroll: true });
}
