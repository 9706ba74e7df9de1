/**
 * The hand of whoever tests: changes the world from outside. All are POST requests with a JSON body
 * to /control/…, answered with JSON. Amounts are base units, as numbers or as decimal text; `network`
 * is 'zun' (when absent) or 'algorand'; a question mark marks what can be left out.
 *
 *   people     { name, amount?, assets? }                        a person's account on both networks, always
 *                                                                 the same for a name, with as many assets
 *                                                                 as `assets` says: { address, mnemonic }
 *   fund       { network?, address, amount, note? }              money from nowhere
 *   send       { network?, from, to, amount, assetId?, note? }   a transfer that nobody needs to sign
 *   rekey      { network?, address, to }                         lets another account sign for this one
 *   assets     { network?, name, unitName, decimals, total?, id?, holders?: { address: amount },
 *                price?, imageUrl?, verified? }                  { assetId }
 *   tokens     { name, symbol, decimals, id?, holders?, price?, imageUrl?, verified? }
 *                                                                 an ARC-200 token: { contractId }
 *   nfts       { contractId, owner, metadata? }                  a new NFT of a collection: { tokenId }
 *   approvals  { contractId, owner, spender, amount }            lets the spender take ARC-200 tokens
 *   names      { name, address, metadata? }                      a name of the name service
 *   pools      { network?, token, factor }                       the token costs that many times as much
 *   swaps      { network?, trick?, wraps?, pads? }               the network's swap provider cheats (see
 *                                                                 swaps/tricks.ts); without one it is honest.
 *                                                                 `wraps`: on Zun, it swaps the coin as a
 *                                                                 token that is made and burned on the way;
 *                                                                 `pads`: its groups are as long as can be
 *   fees       { network?, perByte }                             the network is busy, and asks for that much
 *                                                                 for each byte; 0 is a quiet one
 *   congestion { network?, isOn }                                no round has room for what is sent; once it is
 *                                                                 over, all that waited happens
 *   rounds     { network?, count? }                              time passes: one round, or many
 *   ledger     { isOn?, isLocked?, isAnswering?, app?: 'Algorand' | 'Bitcoin' | 'BOLOS' (its dashboard),
 *                breakLine?, decide?: 'approve' | 'reject' }       the hardware wallet at /ledger
 *   backend    { lag?, insert?: { table: rows }, remove?: { table: { column: value } } }
 *                                                                 the back end stops following the chain, or
 *                                                                 lies; GET answers all of its rows
 *   updates    { publish?: 'good' | 'unlisted' | 'forged',       an update of the app: { id }; `revoke` takes
 *                revoke? }                                        an id, or true for the newest
 *   reset      { seed?: 'people' | 'empty' }                     a new world; 'empty' has no accounts, and
 *                                                                 gives new ones nothing
 *   faults     { path, method?, times?, sparing?, kind: 'slow', ms }
 *                                                                 trouble for requests to a path, in which *
 *              { …, kind: 'status', status, message? }           stands for any text: `times` requests, or
 *              { …, kind: 'garbled' | 'cut' | 'dropped' |        all until DELETE /control/faults. 'dropped'
 *                                'lost' | 'endless' }             ends the connection before the request is
 *              { …, kind: 'lie', fields: { name: value } }       handled, 'lost' after it, 'cut' in the
 *                                                                 middle of the answer. The methods 'WS' and
 *                                                                 'MESSAGE' are the opening of a line and
 *                                                                 what is sent through it. A busy server
 *                                                                 spares as many in each second as
 *                                                                 `sparing` says.
 *
 * In Node, `startDevnet()` answers the world itself, and actions.ts and contractActions.ts
 * have the same as functions.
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
  const describe = (network: NetworkKey, id: number, { price, imageUrl, verified }: TokenInfo) => {
    if (price !== undefined || imageUrl || verified)
      world.tokens[network].set(id, { price, imageUrl, verified });
  };

  /** A control that gets the body and the chain that it names. */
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
        fund(chain, valid(address), BigInt(amount), { note });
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
        ? giveAsset(chain, assetId, valid(to), BigInt(amount), { from: valid(from), note })
        : pay(chain, valid(from), valid(to), BigInt(amount), { note });
      return { txId: id };
    }),
    'POST /control/rekey': control<{ address: string; to: string }>(({ address, to }, chain) => ({
      txId: rekey(chain, valid(address), valid(to)).id,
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
          giveAsset(chain, assetId, valid(holder), BigInt(amount));
        describe(chain.network.key, assetId, info);
        return { assetId };
      },
    ),
    'POST /control/tokens': control<
      TokenInfo & { name: string; symbol: string; decimals: number; id?: number; holders?: Holders }
    >(({ name, symbol, decimals, id, holders, ...info }, chain) => {
      const contractId = createToken(chain, { id, name, symbol, decimals });
      for (const [holder, amount] of Object.entries(holders ?? {}))
        mintToken(chain, contractId, valid(holder), BigInt(amount));
      describe(chain.network.key, contractId, info);
      return { contractId };
    }),
    'POST /control/nfts': control<{ contractId: number; owner: string; metadata?: NftMetadata }>(
      ({ contractId, owner, metadata = {} }) => ({
        tokenId: String(mintNft(world, contractId, valid(owner), metadata)),
      }),
    ),
    'POST /control/approvals': control<{
      contractId: number;
      owner: string;
      spender: string;
      amount: Amount;
    }>(({ contractId, owner, spender, amount }, chain) => {
      approveToken(chain, contractId, valid(owner), valid(spender), BigInt(amount));
    }),
    'POST /control/names': control<{
      name: string;
      address: string;
      metadata?: Record<string, string>;
    }>(({ name, address, metadata = {} }) => {
      world.names.set(name.toLowerCase(), { name, address: valid(address), metadata });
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

function valid(address: string): string {
  if (!isValidAddress(address)) throw new HttpError(400, `Not an address: ${address}`);
  return address;
}
