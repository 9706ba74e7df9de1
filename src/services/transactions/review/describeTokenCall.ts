import { getApplicationAddress } from 'algosdk';

import { listDetails } from './details';
import { formatNft } from './formatWithSymbol';
import type { TokenCall } from './tokenCalls';
import type { Description, Nft, Risk, TokenAmount } from './types';

/** Describes a transfer or allowance of tokens or NFTs for the signer. */
export function describeTokenCall(call: TokenCall, contractId: bigint): Description {
  if (call.does === 'unreadable') return { title: 'Token call', risks: [unreadableCall] };
  const { what, to } = call;
  if (call.does === 'transfer') {
    const { owner: takenFrom } = call;
    const risks = to === getApplicationAddress(contractId).toString() ? [lostInContract] : [];
    if (isNft(what)) return { title: 'NFT transfer', to, nft: what, takenFrom, risks };
    const title = takenFrom ? 'Token transfer from another account' : 'Token transfer';
    return { title, to, amount: what, takenFrom, risks };
  }
  const details = listDetails({ Allowance: isNft(what) ? formatNft(what) : what });
  if (call.endsAllowance) return { title: 'Withdraw an allowance', to, details };
  const [title, risk] = allowanceTitles(what);
  const amount = isNft(what) ? undefined : what;
  return { title, to, details, risks: [{ ...mayTake, title: risk, amount, address: to }] };
}

export const isNft = (what: TokenAmount | Nft): what is Nft => 'contractId' in what;

function allowanceTitles(what: TokenAmount | Nft): [title: string, risk: string] {
  if (!isNft(what)) return ['Token allowance', 'Lets somebody take your tokens'];
  return what.tokenId === undefined
    ? ['Allowance for all NFTs', 'Lets somebody take all your NFTs of this kind']
    : ['NFT allowance', 'Lets somebody take your NFT'];
}

const mayTake = {
  explanation: 'At any time from now on, without asking you again, it can be taken by:',
  threatens: 'assets',
} as const;

/** The history shows this address, as each transfer also pays the contract for its storage. */
const lostInContract: Risk = {
  title: 'Goes to nobody',
  explanation:
    'This is the address of the token’s own contract, not of a person. What is sent there is usually lost.',
  threatens: 'assets',
};

const unreadableCall: Risk = {
  title: 'Hides what it does with your tokens',
  explanation: 'It may move them or let others take them, and is written so that nobody can tell.',
  threatens: 'assets',
};
