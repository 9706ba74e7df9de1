/**
 * How somebody likes the app, which survives a reset. Everything else in the general store goes: a key that
 * is missing here is forgotten with the wallet, not left behind.
 */
const PREFERENCES = [
  '@zun_wallet_theme_mode',
  '@zun_wallet_nft_theme*',
  'zun_selected_network',
  'zun_pin_timeout_minutes',
  'zun_custom_pin_timeout',
  'experimental-features',
  '@wallet-asset-*',
  '@zun_wallet_slippage_tolerance',
  '@zun_remote_signer_mode',
  '@zun_signer_config',
  '@update/*',
  '@zun_wallet/has_push_rows', // no liking, but a debt: a reset without network is finished later
];

export const isPreference = (key: string): boolean =>
  PREFERENCES.some((known) =>
    known.endsWith('*') ? key.startsWith(known.slice(0, -1)) : key === known,
  );
