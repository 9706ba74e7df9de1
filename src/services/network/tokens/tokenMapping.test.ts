/*
 * Checks the mapping service together with the built-in list it starts from. Each start loads the
 * module afresh over the same storage, which imitates a restart of the app. A stored list with the
 * single id "stored" shows where an answer came from: that id means storage, the full list means
 * the built-in one. The clock stands still, so ages can be tested to the millisecond.
 */
import { generalStorage } from '@/platform/storage/generalStorage';
import { bridge } from '@/platform/environment';
import { convertAramidMappingsToTokenMappings } from './bridgedTokens';
import type { TokenMappingService } from './tokenMapping';

const PREFIX = '@zun_wallet_token_mappings';
const DAY = 86_400_000;

/** Creates the service as after a restart of the app, with an empty memory but the same storage. */
async function start(): Promise<TokenMappingService> {
  // Empties the module registry, so the import below evaluates the class again, without its
  // instance and its loaded list.
  jest.resetModules();
  // Without this the reset would also give the service a new storage module, and the data and
  // spies of the test would not reach it. Unlike jest.mock, doMock is not hoisted, so it can use
  // the imported variable.
  jest.doMock('@/platform/storage/generalStorage', () => ({ generalStorage }));
  return (await import('./tokenMapping')).TokenMappingService.getInstance();
}

/**
 * The default has to match the version in the service, or each stored list is discarded.
 */
const store = (age: number, version = '8') =>
  generalStorage.multiSet([
    [PREFIX, '[{"mappingId":"stored","tokens":[]}]'],
    [`${PREFIX}_timestamp`, String(Date.now() - age)],
    [`${PREFIX}_version`, version],
  ]);
const ids = async (service: TokenMappingService, force = false) =>
  (await service.getTokenMappings(force)).map(({ mappingId }) => mappingId);
const builtIn = convertAramidMappingsToTokenMappings().map(({ mappingId }) => mappingId);

beforeEach(async () => {
  await generalStorage.multiRemove(await generalStorage.getAllKeys());
  for (const level of ['log', 'error'] as const) jest.spyOn(console, level).mockReturnValue();
  jest.spyOn(Date, 'now').mockReturnValue(1_800_000_000_000);
});
// Puts multiSet back as well, so a rejecting write does not carry over into the next test.
afterEach(() => jest.restoreAllMocks());

// There are 24 routes, but the two for UNIT share a name and symbol and become one mapping.
test('there are 23 built-in mappings', () => {
  const families = convertAramidMappingsToTokenMappings().map(
    ({ mappingId, name, tokens }) =>
      `${mappingId} "${name}": ${tokens
        .map((t) => `${t.networkId[0]} ${t.assetId} ${t.symbol} ${t.decimals}`)
        .join(', ')}`,
  );
  // Each entry shows the first letter of the network, the id, the symbol and the decimals, in the
  // order in which the tokens joined.
  expect(families).toEqual([
    'algo-algo "ALGO": a 0 ALGO 6, z 302189 aALGO 6',
    'usdc-usdc "USDC": a 31566704 USDC 6, z 302190 aUSDC 6',
    'gems-gems "GEMS": a 230946361 GEMS 6, z 40266638 GEMS 6',
    'defi-nite-finite "Finite": a 400593267 Finite 8, z 797369 Finite 8, z 859317 Finite 8',
    'blapu-blapu "BLAPU": a 401752010 BLAPU 0, z 40266627 BLAPU 6',
    'vote-coin-vote "Vote": a 452399768 Vote 6, z 797372 Vote 6, z 859312 Vote 6',
    'jim-coin-jimmy "Jimmy": a 511028589 Jimmy 4, z 40266651 Jimmy 4',
    'aramid-eth-aeth "aETH": a 770071959 aETH 6, z 302193 aETH 6, z 40153308 aETH 6',
    'coop-coin-coop "COOP": a 796425061 COOP 6, z 40266636 COOP 6',
    'glizzy-pepe-gpepe "GPEPE": a 1098616344 GPEPE 6, z 40266643 GPEPE 6',
    'asa.gold-agold "aGold": a 1241944285 aGold 6, z 302228 aGold 6',
    `zun-zun "ZUN": a ${bridge.zunOnAlgorand} ZUN 6, z 0 ZUN 6`,
    'aramid-algo-algo "ALGO": a 2320804780 ALGO 6, z 302189 aAlgo 6',
    'aramid-usdc-ausdc "aUSDC": a 2322935905 aUSDC 6, z 302190 aUSDC 6, z 395614 aUSDC 6',
    'unit-unit "UNIT": a 2591862562 UNIT 8, z 40266690 UNIT 8, a 3121954282 UNIT 8, z 420069 UNIT 8',
    'turtle-bucks-turtle "TURTLE": a 2636001002 TURTLE 6, z 40266665 TURTLE 6',
    'ball-sack-ballsack "BALLSACK": a 2656692124 BALLSACK 6, z 40266605 BALLSACK 6',
    'panda-chain-panda "PANDA": a 2664384148 PANDA 6, z 40266654 PANDA 6',
    'power-pow "POW": a 2994233666 POW 6, z 40152679 POW 6, z 40153155 POW 6',
    'aramid-wbtc-awbtc "aWBTC": a 3081228451 aWBTC 8, z 40152643 aWBTC 8, z 40153368 aWBTC 8',
    'aramid-cbbtc-acbbtc "acbBTC": a 3081230356 acbBTC 8, z 40152648 acbBTC 8, z 40153415 acbBTC 8',
    'ammo-ammo "AMMO": a 3121959207 AMMO 6, z 40266675 AMMO 6, z 798968 AMMO 6',
    'corn-coin-corn "CORN": a 3121962516 CORN 6, z 40266686 CORN 6, z 412682 CORN 6',
  ]);
});

// 302189 is in two mappings, and the earlier one is found. 31566704 exists on Algorand only, so
// asking for it on the other network finds nothing.
test.each([
  [302189, 'zun-mainnet', 'algo-algo'],
  [302190, 'zun-mainnet', 'usdc-usdc'],
  [0, 'zun-mainnet', 'zun-zun'],
  [0, 'algorand-mainnet', 'algo-algo'],
  [31566704, 'zun-mainnet', undefined],
  [413153, 'zun-mainnet', undefined],
] as const)(
  'before any list is loaded, %d on %s is in %s',
  async (assetId, networkId, mappingId) => {
    expect((await start()).getMappingForToken(assetId, networkId)?.mappingId).toBe(mappingId);
  },
);

test('the first start stores the built-in list, and the next one loads it', async () => {
  expect(await ids(await start())).toEqual(builtIn);
  // Watched only from here on, as the first start does have to write.
  const write = jest.spyOn(generalStorage, 'multiSet');
  expect(await ids(await start())).toEqual(builtIn);
  expect(write).not.toHaveBeenCalled();
});

// The age must exceed a day: 86,400,000 ms is still accepted, one more is not.
test.each([
  ['a day old', DAY, '8', ['stored']],
  ['older than a day', DAY + 1, '8', builtIn],
  ['of another version', 0, '7', builtIn],
])('with a stored list that is %s', async (_, age, version, expected) => {
  await store(age, version);
  expect(await ids(await start())).toEqual(expected);
});

test('a refresh that cannot be stored falls back to the stored list', async () => {
  await store(0);
  // Comes after the list is stored, because that uses multiSet too.
  jest.spyOn(generalStorage, 'multiSet').mockRejectedValue(new Error('disk full'));
  // The forced refresh skips the storage at first and reads it only after the write has failed.
  expect(await ids(await start(), true)).toEqual(['stored']);
});

test('simultaneous loads write to the storage once', async () => {
  const write = jest.spyOn(generalStorage, 'multiSet');
  const service = await start();
  // Both calls are forced and start before either ends, so the second one gets the promise of the
  // first.
  expect(await Promise.all([ids(service, true), ids(service, true)])).toEqual([builtIn, builtIn]);
  expect(write).toHaveBeenCalledTimes(1);
});
