/** Creating the first formatter is slow. Done early, it doesn't delay the first amounts on screen. */
export function prepareFormatters(): void {
  new Intl.NumberFormat();
}
