// The prefixes and labels are part of notes and derived keys. If they change, existing messages can't be decrypted.
export const MESSAGE_NOTE_PREFIX = 'zun-msg:v2:';
/** Only read, never written. */
export const MESSAGE_NOTE_PREFIX_V1 = 'zun-msg:v1:';
export const KEY_REGISTRATION_PREFIX = 'zun-msg-key:v1:';
export const MESSAGING_CHALLENGE_PREFIX = 'zun-wallet-messaging-v1:';
export const KDF_DOMAIN_DECRYPTION_KEY = 'zun-msg-decrypt';
export const KDF_DOMAIN_SHARED_SECRET = 'zun-msg-shared';

/** The format's limit in UTF-16 code units. */
export const MAX_MESSAGE_LENGTH = 850;
/** The limit in UTF-8 bytes. Encrypted and twice encoded as Base64, a message must fit a note of 1024 bytes. */
export const MAX_MESSAGE_BYTES = 419;

export const MESSAGE_FEE_MICRO = 1000;
export const MESSAGING_KEY_CACHE_TTL_MS = 1_800_000;

/** Used for messages whatever network is active. */
export const MESSAGING_NETWORK = 'zun-mainnet';

export const createMessagingChallenge = (address: string) => MESSAGING_CHALLENGE_PREFIX + address;

/** The length of a text in UTF-8 bytes, see `MAX_MESSAGE_BYTES`. */
export const messageBytes = (text: string) => new TextEncoder().encode(text).length;
