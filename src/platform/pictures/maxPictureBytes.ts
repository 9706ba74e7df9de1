/** More than a full-screen picture needs. A huge one from an attacker could use up the phone's memory. */
export const MAX_PICTURE_BYTES = 20_000_000;
