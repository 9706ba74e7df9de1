/** Phones draw their own dialogs; the browser's variant of this component draws ours. */
export const DialogHost = () => null;
