/** React Native's `Alert` does nothing in a browser, where `DialogHost` shows the dialogs instead. */
export function showSystemDialogs(): void {}
