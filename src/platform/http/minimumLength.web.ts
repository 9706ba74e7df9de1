/** Browsers report a broken connection themselves, and their Content-Length may be that of the compressed body. */
export const minimumLength = (_headers: Headers): number => 0;
