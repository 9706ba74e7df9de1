/*
 * Answers queries about accounts, ARC-200 tokens, transfers and approvals from the state of the
 * simulated Zun chain. Balances and names come from the chain, while pictures, prices and the
 * verified mark come from `world.tokens.zun`, and the row builders merge the two. Handlers pass
 * their result through `answer`, which adds the current round. Amounts leave as strings, since
 * JSON has no form for a BigInt.
 */
import { numberIn } from '../indexer/page.ts';
import { HttpError } from '../http/routes.ts';
import type { Request, Routes } from '../http/routes.ts';
import { prefixed } from '../http/prefixed.ts';
import { allowances, token, tokenBalance, tokenHoldings, tokenTransfers } from '../tokens.ts';
import type { World } from '../world.ts';
import { pictureUrl } from './pictures.ts';

const PAGE_SIZE = 250;

/** The Lodan API: an index of the Zun network's accounts and tokens. */
export function lodanRoutes(world: World): Routes {
  const chain = world.chains.zun;
  // The round is read at each call, and stands after the spread so that no field can replace it.
  const answer = (fields: object) => ({ ...fields, 'current-round': chain.lastRound });

  const describe = (id: number, request: Request) => {
    // A token without an entry still gets its fields: `verified` is 0, and the picture and price
    // are undefined.
    const { imageUrl, price, verified } = world.tokens.zun.get(id) ?? {};
    return {
      imageUrl: pictureUrl(request, imageUrl),
      usdValue: price?.toString(),
      verified: verified ? 1 : 0,
    };
  };

  const tokenRow = (id: number, request: Request) => {
    const found = token(chain, id);
    // The string replaces the `totalSupply` from the spread, so it has to come after it. A token
    // that isn't found gives no row.
    return found && { ...found, totalSupply: String(found.totalSupply), ...describe(id, request) };
  };

  const assetRows = (address: string, request: Request) => {
    const assets = [...chain.ledger.holdings.of(address).entries()].map(([id, { amount }]) => {
      // A holding whose asset is no longer in the ledger keeps its row and balance, but has no
      // name, symbol or decimals.
      const { name, unitName, decimals } = chain.ledger.assets.get(id) ?? {};
      return {
        assetType: 'asa',
        contractId: id,
        balance: String(amount),
        decimals,
        name,
        symbol: unitName,
        ...describe(id, request),
      };
    });
    // These rows follow the ASA rows in one list. The paging token of `/account/assets` is an
    // index into that list, so the order must stay stable between requests.
    const tokens = tokenHoldings(chain, address).map(({ token, balance }) => ({
      assetType: 'arc200',
      contractId: token.contractId,
      balance: String(balance),
      decimals: token.decimals,
      name: token.name,
      symbol: token.symbol,
      ...describe(token.contractId, request),
    }));
    return [...assets, ...tokens];
  };

  return prefixed('/lodan', {
    'GET /account/assets'(request) {
      const rows = assetRows(required(request, 'accountId'), request);
      // The token is simply the offset of the next row. With 600 rows the pages start at 0, 250
      // and 500, and return "250", "500" and null. Exactly 250 rows give null at once, because
      // `end` must be less than the length.
      const start = numberIn(request.query, 'next-token') ?? 0;
      const end = start + PAGE_SIZE;
      return answer({
        balances: rows.slice(start, end),
        'next-token': end < rows.length ? String(end) : null,
        'total-count': rows.length,
      });
    },
    'GET /account/info'(request) {
      const address = required(request, 'accountId');
      const account = chain.ledger.accounts.get(address);
      if (!account) throw new HttpError(404, `Account ${address} not found`);
      return answer({ account: { accountId: address, created_round: account.createdRound } });
    },
    'GET /arc200/transfers'(request) {
      const { query } = request;
      const transfers = tokenTransfers(chain, {
        address: query.get('user') ?? undefined,
        contractId: numberIn(query, 'contractId'),
      });
      const start = numberIn(query, 'offset') ?? 0;
      // With `||`, a limit of 0 also falls back to 250. The total count below is that of all
      // matches, not of this slice.
      const rows = transfers.slice(start, start + (numberIn(query, 'limit') || PAGE_SIZE));
      // `transaction` is taken out of the spread so that only its id, round, time and note are
      // sent, not the whole record.
      return answer({
        transfers: rows.map(({ transaction, amount, ...transfer }) => ({
          ...transfer,
          amount: String(amount),
          transactionId: transaction.id,
          round: transaction.round,
          timestamp: transaction.timestamp,
          note: Buffer.from(transaction.txn.note).toString(),
        })),
        'total-count': transfers.length,
      });
    },
    'GET /arc200/tokens'(request) {
      const ids = required(request, 'contractId').split(',').map(Number);
      // The empty array makes `flatMap` drop unknown ids. If only 7 exists, "7,8" gives one row
      // and a total of 1.
      const tokens = ids.flatMap((id) => tokenRow(id, request) ?? []);
      return answer({ tokens, 'next-token': null, 'total-count': tokens.length });
    },
    'GET /arc200/approvals'({ query }) {
      const approvals = allowances(chain, {
        owner: query.get('owner') ?? undefined,
        spender: query.get('spender') ?? undefined,
      });
      return answer({
        approvals: approvals.map(({ transaction, amount, ...allowance }) => ({
          ...allowance,
          amount: String(amount),
          transactionId: transaction.id,
          round: transaction.round,
          timestamp: transaction.timestamp,
        })),
      });
    },
    'GET /arc200/balances'(request) {
      const contractId = Number(required(request, 'contractId'));
      const accountId = required(request, 'accountId');
      // A balance of zero still gives a row. The list is empty only when the balance is undefined.
      const balance = tokenBalance(chain, contractId, accountId);
      return answer({
        balances:
          balance === undefined ? [] : [{ accountId, contractId, balance: String(balance) }],
      });
    },
  });
}

function required({ query }: Request, name: string): string {
  const value = query.get(name);
  // An empty value, as in `?accountId=`, counts as missing too.
  if (!value) throw new HttpError(400, `Missing ${name}`);
  return value;
}
