/** The first number formatter takes far longer than all others. Made early, it doesn't delay the first amounts. */
export function prepareFormatters(): void {
  new Intl.NumberFormat();
}
