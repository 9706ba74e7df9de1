import { isValidAddress } from '@/utils/codecs/address';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { findKeyHolder, type KeyHolder } from '@/services/model/ownAccount';
import { AccountType, type WalletRecord } from '@/services/model/types';
import { accountName } from '@/services/network/names/accountName';
import { formatAddress } from '@/services/network/names/addressDisplay';
import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { SecureKeyManager } from '@/services/secure/SecureKeyManager';
import { isKeyAvailable, missingKeyMessage } from '@/services/secure/signers';
import { explainMissingCoins } from '@/services/transactions/refusals';
import { readSigningKeysOn } from './signingKeys';

export const NOT_VALIDATED = 'Failed to validate transaction requirements';
/** The end of a message: whoever shows it also offers the way to do so. */
export const CONNECT_LEDGER = 'Connect it before rekeying.';

/**
 * Returns error messages for the user, empty if `source` can be rekeyed to `target`. If both are the same address, an
 * earlier rekeying is reversed. Never rejects.
 */
export async function validateRekey(
  source: string,
  target: string,
  wallet: WalletRecord,
  networkId?: NetworkId,
): Promise<string[]> {
  const messages: string[] = [];
  if (!isValidAddress(source)) messages.push('Invalid source address');
  if (!isValidAddress(target)) messages.push('Invalid target address');
  try {
    const network = NetworkService.getInstance(networkId);
    const keys = await readSigningKeysOn(network.getCurrentNetworkId(), source);
    const { amount, minBalance, authAddress } = await network.getNodeAccount(source, {
      holdings: false,
    });

    const newHolder = findKeyHolder(wallet, target);
    // While another rekeying can still arrive, the present state can be confirmed instead
    const isOpen = keys.next.length > 0;
    if (source === target) {
      // The account's own key may be elsewhere: its owner can take the account back to it
      if (!authAddress && !isOpen) messages.push('Cannot rekey an account to itself');
    } else if (!newHolder) {
      messages.push(
        'Target address must be a standard, Ledger, or airgap signer account in your wallet',
      );
    }
    messages.push(
      ...(await validateKey(newHolder)),
      ...(await validateDecryption(newHolder)),
      ...(await validateDevice(newHolder, 'target')),
    );

    const account = wallet.accounts.find(({ address }) => address === source);
    if (!account) messages.push('Source account not found in wallet');
    else if (source !== target && authAddress === target && !isOpen)
      messages.push('Account is already rekeyed to this address');

    const controller = findKeyHolder(wallet, authAddress ?? source);
    if (controller?.id !== newHolder?.id) messages.push(...(await validateKey(controller)));
    if (authAddress) {
      if (!controller)
        messages.push(
          `Account is rekeyed to ${formatAddress(authAddress, 8, 0)} You need this controlling account in your wallet to perform any rekey operations.`,
        );
      messages.push(...(await validateDevice(controller, 'controlling')));
    } else if (account && !controller) messages.push('Watch accounts cannot sign transactions');

    const fee = network.estimateTransactionFee();
    if (amount < fee) messages.push('Insufficient balance to pay transaction fee');
    const missing = explainMissingCoins({ amount, minBalance }, fee, network.getCurrentNetworkId());
    if (missing) messages.push('Transaction would violate minimum balance requirement', missing);
  } catch (error) {
    console.warn('[TransactionService] Failed to validate a rekey:', error);
    messages.push(NOT_VALIDATED);
  }
  return messages;
}

/** An account may be in the wallet without its key. Rekeying to such an account would lose the source account. */
const validateKey = async (keyHolder?: KeyHolder): Promise<string[]> =>
  keyHolder && !(await isKeyAvailable(keyHolder)) ? [missingKeyMessage(keyHolder)] : [];

/** Checks that the new key can be decrypted. The current key needs no check, as it signs the rekeying itself. */
async function validateDecryption(keyHolder?: KeyHolder): Promise<string[]> {
  if (keyHolder?.type !== AccountType.STANDARD || !(await isKeyAvailable(keyHolder))) return [];
  if (await AccountSecureStorage.hasUsableKey(keyHolder.id)) return [];
  const name = accountName(keyHolder);
  return [
    `The key of ${name} could not be opened. Show its recovery phrase in the settings first: if that works, try again.`,
  ];
}

async function validateDevice(
  keyHolder: KeyHolder | undefined,
  role: 'target' | 'controlling',
): Promise<string[]> {
  if (keyHolder?.type !== AccountType.LEDGER) return [];
  try {
    const { isDeviceAvailable } = await SecureKeyManager.getLedgerSigningInfo(keyHolder.id);
    return isDeviceAvailable
      ? []
      : [`Ledger device for the ${role} account is not available. ${CONNECT_LEDGER}`];
  } catch {
    return [`Unable to verify Ledger device availability for the ${role} account.`];
  }
}
