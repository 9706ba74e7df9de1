/** More than a picture needs to fill a phone's screen. Strangers choose them, and may want to fill its memory. */
export const MAX_PICTURE_BYTES = 20_000_000;
