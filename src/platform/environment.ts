/**
 * The addresses of all outside services. A release must set every variable of .env.example; any other build uses the
 * devnet's services. Browser tests set `ZUN_DEVNET` to give each page its own devnet.
 */
declare global {
  var ZUN_DEVNET: string | undefined;
}

const devnet = (
  globalThis.ZUN_DEVNET ||
  process.env.EXPO_PUBLIC_DEVNET ||
  'http://localhost:4600'
).replace(/\/$/, '');

/** Whether the app uses real networks, where money is real, and not the devnet. */
export const isLive = Boolean(
  process.env.EXPO_PUBLIC_ZUN_ALGOD || process.env.EXPO_PUBLIC_ALGORAND_ALGOD,
);

export const endpoints = {
  zunAlgod: process.env.EXPO_PUBLIC_ZUN_ALGOD || `${devnet}/zun/algod`,
  zunIndexer: process.env.EXPO_PUBLIC_ZUN_INDEXER || `${devnet}/zun/indexer`,
  algorandAlgod: process.env.EXPO_PUBLIC_ALGORAND_ALGOD || `${devnet}/algorand/algod`,
  algorandIndexer: process.env.EXPO_PUBLIC_ALGORAND_INDEXER || `${devnet}/algorand/indexer`,
  lodan: process.env.EXPO_PUBLIC_LODAN || `${devnet}/lodan`,
  ilumo: process.env.EXPO_PUBLIC_ILUMO || `${devnet}/ilumo`,
  zunPrices: process.env.EXPO_PUBLIC_ZUN_PRICES || `${devnet}/prices/zun`,
  algorandPrices: process.env.EXPO_PUBLIC_ALGORAND_PRICES || `${devnet}/prices/algorand`,
  snowball: process.env.EXPO_PUBLIC_SNOWBALL || `${devnet}/snowball`,
  deflex: process.env.EXPO_PUBLIC_DEFLEX || `${devnet}/deflex`,
  asaList: process.env.EXPO_PUBLIC_ASA_LIST || `${devnet}/asa-list`,
  zunExplorer: process.env.EXPO_PUBLIC_ZUN_EXPLORER || `${devnet}/explorer`,
  algorandExplorer: process.env.EXPO_PUBLIC_ALGORAND_EXPLORER || `${devnet}/allo`,
  /** `ipfs://` pictures load from the first. The others are recognised in addresses, as they serve the same files. */
  ipfsGateways: [
    process.env.EXPO_PUBLIC_IPFS_GATEWAY || `${devnet}/ipfs/`,
    'https://ipfs.io/ipfs/',
    'https://dweb.link/ipfs/',
  ],
  discover: process.env.EXPO_PUBLIC_DISCOVER || `${devnet}/discover`,
  website: process.env.EXPO_PUBLIC_WEBSITE || `${devnet}/site`,
  /** The devnet's simulated Ledger, which only the browser build uses. */
  devnetLedger: `${devnet}/ledger`,
  /** The devnet's push notifications, which only the browser build uses. */
  devnetPush: `${devnet}/push`,
  /** The devnet's updates, which only the browser build uses. The phones' update server is set in app.config.ts. */
  devnetUpdates: `${devnet}/updates`,
};

/** Links to this site below /wc open the app. Phones don't support that for localhost, so the default is a dummy. */
export const universalLinkSite =
  process.env.EXPO_PUBLIC_UNIVERSAL_LINK_SITE || 'https://www.zun-wallet.test';

/** Web pages that open in the system's browser. */
export const publicPages = {
  website: endpoints.website,
  twitter: process.env.EXPO_PUBLIC_TWITTER || `${devnet}/site/twitter`,
  twitterHandle: process.env.EXPO_PUBLIC_TWITTER_HANDLE || 'zunwallet',
  nameRegistration: process.env.EXPO_PUBLIC_ILUMO_WEBSITE || `${devnet}/site/ilumo`,
  maker: process.env.EXPO_PUBLIC_MAKER || `${devnet}/site/maker`,
};

/** The hosted back end for messages and notifications. */
export const backend = {
  supabaseUrl: process.env.EXPO_PUBLIC_SUPABASE_URL || `${devnet}/backend`,
  supabaseAnonKey:
    process.env.EXPO_PUBLIC_SUPABASE_ANON_KEY ||
    'eyJhbGciOiJub25lIn0.eyJyb2xlIjoiYW5vbiJ9.ZGV2bmV0',
  /** The project id that Expo's push service needs to issue a token. */
  pushProjectId: process.env.EXPO_PUBLIC_PUSH_PROJECT_ID || 'devnet',
};

export const swapProviders = {
  snowballWebsite: process.env.EXPO_PUBLIC_SNOWBALL_WEBSITE || `${devnet}/site/snowball-swap`,
  deflexWebsite: process.env.EXPO_PUBLIC_DEFLEX_WEBSITE || `${devnet}/site/deflex`,
  deflexApiKey: process.env.EXPO_PUBLIC_DEFLEX_API_KEY || '00000000-0000-4000-8000-000000000000',
  deflexReferrer:
    process.env.EXPO_PUBLIC_DEFLEX_REFERRER ||
    'DUT3E3EOVHO4JKZGUYA4BDN47IVEPGB6RFMJBNVAHCQY4R3KJUI2O3NAZY',
};

/** The bridge between the two networks. */
export const bridge = {
  website: process.env.EXPO_PUBLIC_BRIDGE || `${devnet}/bridge`,
  /** The id of the asset on Algorand that represents the Zun network's coin. */
  zunOnAlgorand: Number(process.env.EXPO_PUBLIC_ZUN_ON_ALGORAND || 2_144_886_520),
};

export const walletConnect = {
  projectId: process.env.EXPO_PUBLIC_WALLETCONNECT_PROJECT_ID || 'devnet',
  relay: process.env.EXPO_PUBLIC_WALLETCONNECT_RELAY || `${devnet.replace(/^http/, 'ws')}/wc/relay`,
  /** The wallet that the app introduces itself as to WalletConnect 1 dApps. */
  v1PeerSite: process.env.EXPO_PUBLIC_WALLETCONNECT_V1_PEER_SITE || `${devnet}/site/ruru`,
  v1PeerIcons: process.env.EXPO_PUBLIC_WALLETCONNECT_V1_PEER_ICONS || `${devnet}/site/ruru`,
};

/** Identifies the Zun network in transactions and chain ids. The default is the devnet's. */
export const zunGenesisHash =
  process.env.EXPO_PUBLIC_ZUN_GENESIS_HASH || 'io4eR55+Nqe3vhIQnX+3Fs7fUgzb7yrOeekNy5LRSbI=';
