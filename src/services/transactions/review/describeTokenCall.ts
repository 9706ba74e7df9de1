import type { TokenCall } from './tokenCalls';
import type { Description, Nft, Risk, TokenAmount } from './types';

/** Describes a transfer or allowance of tokens or NFTs for the signer. */
export function describeTokenCall(call: TokenCall): Description {
  if (call.does === 'unreadable') return { title: 'Token call', risks: [unreadableCall] };
  const { what, to } = call;
  const amount = isNft(what) ? undefined : what;
  const description = { to, details: isNft(what) ? tokenIdDetail(what) : [] };
  if (call.does === 'transfer') {
    const { owner } = call;
    const title = owner ? 'Token transfer from another account' : 'Token transfer';
    return { ...description, title: amount ? title : 'NFT transfer', amount, takenFrom: owner };
  }
  if (call.endsAllowance) return { ...description, title: 'Withdraw an allowance' };
  const [title, risk] = allowanceTitles(what);
  return { ...description, title, risks: [{ ...mayTake, title: risk, amount, address: to }] };
}

export const isNft = (what: TokenAmount | Nft): what is Nft => 'contractId' in what;

const tokenIdDetail = ({ tokenId }: Nft) =>
  tokenId === undefined ? [] : [{ label: 'NFT:', value: `Token #${tokenId}` }];

function allowanceTitles(what: TokenAmount | Nft): [title: string, risk: string] {
  if (!isNft(what)) return ['Token allowance', 'Lets somebody take your tokens'];
  return what.tokenId === undefined
    ? ['Allowance for all NFTs', 'Lets somebody take all your NFTs of this kind']
    : ['NFT allowance', 'Lets somebody take your NFT'];
}

const mayTake = {
  explanation: 'At any time from now on, without asking you again, it can be taken by:',
};

const unreadableCall: Risk = {
  title: 'Hides what it does with your tokens',
  explanation: 'It may move them or let others take them, and is written so that nobody can tell.',
};
