/** The id of a transaction, short enough for a line. Addresses have `formatAddress`. */
export const shortenId = (id: string): string => `${id.slice(0, 8)}...${id.slice(-8)}`;
