/**
 * Less than 20 minutes. It is short, as a payment whose outcome is unknown prevents equal ones until it expires. It
 * must be the same for all transactions: then the lease of a later one lasts until all earlier ones have expired.
 */
export const VALIDITY_ROUNDS = 400;
