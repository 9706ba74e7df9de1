/**
 * Changes the devnet's state from outside. All controls are POST requests with a JSON body to /control/…, and respond
 * with JSON. Amounts are in base units, as numbers or as decimal text. `network` is 'zun' (the default) or 'algorand'. A
 * question mark marks optional fields.
 *
 *   people     { name, amount?, assets? }                        creates a funded account on both networks; the same
 *                                                                name always gets the same account: { address,
 *                                                                mnemonic }. `assets` is a number of sample assets
 *   fund       { network?, address, amount, note? }              sends coins from the treasury
 *   send       { network?, from, to, amount, assetId?, note? }   a transfer that needs no signature
 *   rekey      { network?, address, to }                         makes another account the signer of this one
 *   assets     { network?, name, unitName, decimals, total?, id?, holders?: { address: amount },
 *                price?, imageUrl?, verified? }                  creates an asset: { assetId }
 *   tokens     { name, symbol, decimals, id?, holders?, price?, imageUrl?, verified? }
 *                                                                creates an ARC-200 token: { contractId }
 *   nfts       { contractId, owner, metadata? }                  mints an NFT of a collection: { tokenId }
 *   approvals  { contractId, owner, spender, amount }            approves ARC-200 tokens for the spender
 *   names      { name, address, metadata? }                      registers a name with the name service
 *   pools      { network?, token, factor }                       multiplies the token's price in the swap pools
 *   swaps      { network?, attack?, wrapsCoin?, padsGroups? }    makes the swap provider dishonest (see
 *                                                                swaps/attacks.ts); without `attack` it is honest.
 *                                                                `wrapsCoin` (Zun only): it swaps the coin as a
 *                                                                wrapped token; `padsGroups`: its groups have the
 *                                                                maximum size
 *   fees       { network?, perByte }                             simulates a busy network; 0 ends that
 *   congestion { network?, isOn }                                nothing is confirmed until it ends
 *   rounds     { network?, count? }                              adds one or more rounds
 *   ledger     { isOn?, isLocked?, isResponsive?, app?: 'Algorand' | 'Bitcoin' | 'BOLOS' (the dashboard),
 *                disconnect?, decide?: 'approve' | 'reject' }      controls the hardware wallet at /ledger
 *   backend    { delayed?, insert?: { table: rows }, remove?: { table: { column: value } } }
 *                                                                `delayed`: it ignores new transactions. The others
 *                                                                change its rows. GET returns all rows
 *   updates    { publish?: 'good' | 'unlisted' | 'forged',       publishes an update of the app: { id }; `revoke` takes
 *                revoke? }                                        an id, or true for the latest
 *   reset      { seed?: 'people' | 'empty' }                     starts again; 'empty' has no accounts and gives new
 *                                                                ones no coins
 *   faults     { path, method?, times?, allowedPerSecond?, … }   injects a fault into requests to a path, which may
 *              { …, kind: 'slow', ms }                            contain * for any text. DELETE removes all faults.
 *              { …, kind: 'status', status, message? }            http/faults.ts describes each kind and field. The
 *              { …, kind: 'altered', fields: { name: value } }    methods 'WS' and 'MESSAGE' stand for opening a
 *              { …, kind: 'garbled' | 'truncated' | 'dropped' |   WebSocket, and for the messages sent through it.
 *                         'responseLost' | 'endless' }
 *
 * In Node, `startDevnet()` also returns the state itself, and actions.ts and contractActions.ts have functions for most
 * of these controls.
 */
import { isValidAddress } from 'algosdk';
import { createAsset, fund, giveAsset, pay, rekey } from './actions.ts';
import { Refusal } from './chain/errors.ts';
import type { Chain } from './chain/Chain.ts';
import { approveToken, createToken, mintNft, mintToken } from './contractActions.ts';
import type { Fault, Faults } from './http/faults.ts';
import { HttpError } from './http/routes.ts';
import type { Handler, Request, Routes } from './http/routes.ts';
import { person } from './people.ts';
import { giveManyAssets } from './seed/manyAssets.ts';
import type { NetworkKey } from './networks.ts';
import type { NftMetadata, TokenInfo, World } from './world.ts';

type Amount = number | string;
type Holders = Record<string, Amount>;

export function controlRoutes(world: World, faults: Faults): Routes {
  const saveTokenInfo = (
    network: NetworkKey,
    id: number,
    { price, imageUrl, verified }: TokenInfo,
  ) => {
    if (price !== undefined || imageUrl || verified)
      world.tokens[network].set(id, { price, imageUrl, verified });
  };

  const control =
    <Body>(run: (body: Body, chain: Chain) => unknown): Handler =>
    (request: Request) => {
      const body = request.json<Body & { network?: NetworkKey }>();
      const chain = world.chains[body.network ?? 'zun'];
      if (!chain) throw new HttpError(400, `There is no network ${body.network}`);
      try {
        return run(body, chain) ?? {};
      } catch (error) {
        if (error instanceof HttpError) throw error;
        const status = error instanceof Refusal || error instanceof TypeError ? 400 : 500;
        throw new HttpError(status, (error as Error).message);
      }
    };

  return {
    'POST /control/people': control<{ name: string; amount?: Amount; assets?: number }>(
      ({ name, amount = 1_000_000_000, assets = 0 }) => {
        const { address, mnemonic } = person(name);
        for (const chain of Object.values(world.chains)) {
          fund(chain, address, BigInt(amount));
          giveManyAssets(world, chain, address, assets);
        }
        return { address, mnemonic };
      },
    ),
    'POST /control/fund': control<{ address: string; amount: Amount; note?: string }>(
      ({ address, amount, note }, chain) => {
        fund(chain, checkAddress(address), BigInt(amount), { note });
      },
    ),
    'POST /control/send': control<{
      from: string;
      to: string;
      amount: Amount;
      assetId?: number;
      note?: string;
    }>(({ from, to, amount, assetId, note }, chain) => {
      const { id } = assetId
        ? giveAsset(chain, assetId, checkAddress(to), BigInt(amount), {
            from: checkAddress(from),
            note,
          })
        : pay(chain, checkAddress(from), checkAddress(to), BigInt(amount), { note });
      return { txId: id };
    }),
    'POST /control/rekey': control<{ address: string; to: string }>(({ address, to }, chain) => ({
      txId: rekey(chain, checkAddress(address), checkAddress(to)).id,
    })),
    'POST /control/assets': control<
      TokenInfo & {
        name: string;
        unitName: string;
        decimals: number;
        total?: Amount;
        id?: number;
        holders?: Holders;
      }
    >(
      (
        { name, unitName, decimals, total = '18446744073709551615', id, holders, ...info },
        chain,
      ) => {
        const assetId = createAsset(chain, { id, name, unitName, decimals, total: BigInt(total) });
        for (const [holder, amount] of Object.entries(holders ?? {}))
          giveAsset(chain, assetId, checkAddress(holder), BigInt(amount));
        saveTokenInfo(chain.network.key, assetId, info);
        return { assetId };
      },
    ),
    'POST /control/tokens': control<
      TokenInfo & { name: string; symbol: string; decimals: number; id?: number; holders?: Holders }
    >(({ name, symbol, decimals, id, holders, ...info }, chain) => {
      const contractId = createToken(chain, { id, name, symbol, decimals });
      for (const [holder, amount] of Object.entries(holders ?? {}))
        mintToken(chain, contractId, checkAddress(holder), BigInt(amount));
      saveTokenInfo(chain.network.key, contractId, info);
      return { contractId };
    }),
    'POST /control/nfts': control<{ contractId: number; owner: string; metadata?: NftMetadata }>(
      ({ contractId, owner, metadata = {} }) => ({
        tokenId: String(mintNft(world, contractId, checkAddress(owner), metadata)),
      }),
    ),
    'POST /control/approvals': control<{
      contractId: number;
      owner: string;
      spender: string;
      amount: Amount;
    }>(({ contractId, owner, spender, amount }, chain) => {
      approveToken(chain, contractId, checkAddress(owner), checkAddress(spender), BigInt(amount));
    }),
    'POST /control/names': control<{
      name: string;
      address: string;
      metadata?: Record<string, string>;
    }>(({ name, address, metadata = {} }) => {
      world.names.set(name.toLowerCase(), { name, address: checkAddress(address), metadata });
    }),
    'POST /control/fees': control<{ perByte: Amount }>(({ perByte }, chain) => {
      chain.feePerByte = BigInt(perByte);
    }),
    'POST /control/congestion': control<{ isOn: boolean }>(({ isOn }, chain) => {
      chain.isCongested = isOn;
    }),
    'POST /control/rounds': control<{ count?: number }>(({ count = 1 }, chain) => {
      chain.advance(count);
      return { lastRound: chain.lastRound };
    }),
    'GET /control/faults': () => faults.all,
    'POST /control/faults': (request) => {
      faults.add(request.json<Fault>());
      return {};
    },
    'DELETE /control/faults': () => {
      faults.clear();
      return {};
    },
  };
}

function checkAddress(address: string): string {
  if (!isValidAddress(address)) throw new HttpError(400, `Not an address: ${address}`);
  return address;
}
