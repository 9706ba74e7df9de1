/** Browsers notice an answer that breaks off, and hide whether the length is that of a compressed one. */
export const announcedLength = (_headers: Headers): number => 0;
