/** The toolkit's alert does nothing in a browser: `DialogHost` draws the queue instead. */
export function showSystemDialogs(): void {}
