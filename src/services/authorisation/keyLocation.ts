import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { findKeyHolder, ownAccount } from '@/services/model/ownAccount';
import { AccountType, type AccountRecord } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import { findSigner, lastKnownAuthAddress, type Signer } from '@/services/secure/signers';

/** For one piece of work, which asks as often as it likes: the network is asked again only if it gave no answer. */
export function askingOnce(address: string, networkId?: NetworkId): () => Promise<Signer> {
  let asked: Promise<Signer> | undefined;
  return () =>
    (asked ??= findSigner(address, networkId).then((signer) => {
      if (signer.failure) asked = undefined;
      return signer;
    }));
}

/** Nobody wants to look at an empty dialog while a node takes its time. */
const PATIENCE = 2_000;

/** Where the key is that signs for the account, as far as needed to ask its user. */
export const locateKey = async (account: AccountRecord, asked: Promise<Signer>): Promise<Signer> =>
  (await withTimeLimit(asked, PATIENCE)) ?? (await guessKeyOnPhone(account)) ?? (await asked);

/** In a wallet without other devices the PIN is the only thing to ask for, whatever the node will say. */
async function guessKeyOnPhone(account: AccountRecord): Promise<Signer | undefined> {
  const accounts = await MultiAccountWalletService.getAllAccounts();
  const hasDevices = accounts
    .map(ownAccount)
    .some(({ type }) => type === AccountType.LEDGER || type === AccountType.REMOTE_SIGNER);
  if (hasDevices) return undefined;
  const keyHolder = findKeyHolder({ accounts }, lastKnownAuthAddress(account) ?? account.address);
  return keyHolder && { keyLocation: 'phone', keyHolder };
}
