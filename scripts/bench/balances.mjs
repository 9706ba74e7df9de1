// The time to merge and value an account's balances on both networks, with 1,000 assets on each, relative to parsing
// the responses.
import '../lib/sources.mjs';
import { fastest, report, rounds, time } from '../lib/benchmarks.mjs';

const { startDevnet } = await import('../../devnet/devnet.ts');
const { buildAssetRows } = await import('../../src/services/network/balances/assetRows.ts');
const { convertAramidMappingsToTokenMappings } =
  await import('../../src/services/network/tokens/bridgedTokens.ts');
const { combineBalances } = await import('../../src/services/network/balances/combineBalances.ts');
const { yieldToEventLoop } = await import('../../src/utils/async/processInChunks.ts');

const ROUNDS = rounds(100);

async function balances() {
  const { address, responses } = await readResponses();
  const details = readDetails(responses);
  const mappings = convertAramidMappingsToTokenMappings();
  const parsing = [];
  const merging = [];
  for (let round = 0; round < ROUNDS; round++) {
    await yieldToEventLoop(); // starts a new chunk, as after a response
    parsing.push(await time(() => parse(responses)));
    await yieldToEventLoop();
    merging.push(
      await time(async () =>
        combineBalances(address, await balancesOf(address, details), mappings),
      ),
    );
  }
  return [
    {
      name: 'merging and valuing two balances of 1,000 assets / parsing their responses',
      value: fastest(merging) / fastest(parsing),
      goal: 2,
    },
  ];
}

/** The responses of each refresh. The parameters of assets are read only once. */
async function readResponses() {
  const devnet = await startDevnet();
  const get = async (path) => (await fetch(devnet.url + path)).text();
  const person = { method: 'POST', body: JSON.stringify({ name: 'collector', assets: 1000 }) };
  const { address } = await (await fetch(`${devnet.url}/control/people`, person)).json();

  const lodan = [];
  for (let next = ''; next !== null; next = JSON.parse(lodan.at(-1))['next-token']) {
    lodan.push(await get(`/lodan/account/assets?accountId=${address}&next-token=${next}`));
  }
  const algorand = await get(`/algorand/algod/v2/accounts/${address}`);
  const ids = JSON.parse(algorand).assets.map((asset) => asset['asset-id']);
  const responses = {
    zun: [await get(`/zun/algod/v2/accounts/${address}`)],
    algorand: [algorand],
    lodan,
    prices: [await get(`/prices/algorand/assets/price?asset_ids=0,${ids}&network_id=0`)],
  };
  await devnet.close();
  return { address, responses };
}

const parse = (responses) =>
  Object.fromEntries(
    Object.entries(responses).map(([source, texts]) => [
      source,
      texts.map((text) => JSON.parse(text)),
    ]),
  );

function readDetails(responses) {
  const { zun, algorand, lodan, prices } = parse(responses);
  const holdingsOf = ([account]) =>
    account.assets.map((asset) => ({ assetId: asset['asset-id'], amount: BigInt(asset.amount) }));
  const lodanRows = lodan.flatMap((page) => page.balances);
  return {
    zun: holdingsOf(zun),
    algorand: holdingsOf(algorand),
    lodanRows,
    prices: new Map(prices[0].map((row) => [row.asset_id, row.price])),
    // Both networks have the same assets on the devnet
    parameters: new Map(
      lodanRows.map(({ contractId, decimals, name, symbol }) => [
        contractId,
        { decimals, name, unitName: symbol },
      ]),
    ),
  };
}

async function balancesOf(address, { zun, algorand, lodanRows, prices, parameters }) {
  const balance = async (networkId, sources) => ({
    networkId,
    balance: {
      address,
      amount: 1_000_000n,
      minBalance: 100_000n,
      assets: await buildAssetRows({ networkId, parameters, lodanRows: [], ...sources }),
      rekeyInfo: { isRekeyed: false },
    },
  });
  return [
    await balance('zun-mainnet', { holdings: zun, lodanRows }),
    await balance('algorand-mainnet', { holdings: algorand, prices }),
  ];
}

report(await balances());
