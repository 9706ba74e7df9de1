/** Phones show native dialogs. Only the browser's variant renders something. */
export const DialogHost = () => null;
