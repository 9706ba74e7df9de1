// Prefixes and labels are written into notes or hashed into keys: with any other byte, what is on the chain stays shut.
export const MESSAGE_NOTE_PREFIX = 'zun-msg:v2:';
/** Recognised, never written. */
export const MESSAGE_NOTE_PREFIX_V1 = 'zun-msg:v1:';
export const KEY_REGISTRATION_PREFIX = 'zun-msg-key:v1:';
export const MESSAGING_CHALLENGE_PREFIX = 'zun-wallet-messaging-v1:';
export const KDF_DOMAIN_DECRYPTION_KEY = 'zun-msg-decrypt';
export const KDF_DOMAIN_SHARED_SECRET = 'zun-msg-shared';

/** UTF-16 code units that the format allows. */
export const MAX_MESSAGE_LENGTH = 850;
/** UTF-8 bytes that fit a transaction's note of 1024, once encrypted and twice in Base64. */
export const MAX_MESSAGE_BYTES = 419;

export const MESSAGE_FEE_MICRO = 1000;
export const MESSAGE_FEE_DISPLAY = '0.001 ZUN';
export const MESSAGING_KEY_CACHE_TTL_MS = 1_800_000;

/** Whichever network is the active one. */
export const MESSAGING_NETWORK = 'zun-mainnet';

export const createMessagingChallenge = (address: string) => MESSAGING_CHALLENGE_PREFIX + address;

/** What counts towards `MAX_MESSAGE_BYTES`. */
export const messageBytes = (text: string) => new TextEncoder().encode(text).length;
