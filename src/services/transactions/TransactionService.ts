import type { AccountRecord, WalletRecord } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import { validateRekey } from './check/rekeyValidation';
import { estimateTransferCost, validateTransfer } from './check/transferValidation';
import { buildOnce } from './create/buildOnce';
import { buildVerification } from './create/rekeys';
import { rekeyOf, transferOf } from './requests';
import type { SendOutcome } from './send/tell/outcome';
import { sendOnce } from './send/sendOnce';
import type {
  BuiltTransaction,
  RekeyInput,
  RekeyReverseInput,
  SigningCallbacks,
  SingleTransaction,
  TransactionCostEstimate,
  TransactionRequest,
} from './types';

/** Only the address is needed: the signer is found by the account's auth address on the network. */
export type SigningAccount = Pick<AccountRecord, 'address'>;

/** Builds, checks and sends transfers and rekeyings. For outcomes and errors see `sendOnce`. */
export class TransactionService {
  /** Returns the same transaction for the same request for up to 5 minutes. */
  static buildTransaction(request: TransactionRequest): Promise<BuiltTransaction> {
    return buildOnce(transferOf(request));
  }

  /** Builds, signs, submits and confirms. */
  static sendTransaction(
    request: TransactionRequest,
    { address }: SigningAccount,
    pin?: string,
    callbacks?: SigningCallbacks,
  ): Promise<SendOutcome> {
    return sendOnce(transferOf(request), { address, pin, callbacks });
  }

  /** Returns error messages for the user. Empty if the transfer is possible. */
  static validateTransaction(
    request: TransactionRequest,
    account: AccountRecord,
  ): Promise<string[]> {
    return validateTransfer(request, account);
  }

  static estimateTransactionCost(request: TransactionRequest): Promise<TransactionCostEstimate> {
    return estimateTransferCost(request);
  }

  static buildRekeyTransaction(input: RekeyInput): Promise<SingleTransaction> {
    return buildOnce(rekeyOf(input));
  }

  static buildRekeyReverseTransaction(input: RekeyReverseInput): Promise<SingleTransaction> {
    return buildOnce(rekeyOf(input));
  }

  static buildVerificationTransaction(input: {
    signerAddress: string;
    networkId?: NetworkId;
  }): Promise<SingleTransaction> {
    return buildVerification(input);
  }

  /**
   * Returns error messages for the user. Empty if the rekeying is possible. If both addresses are equal, it reverses an
   * earlier one.
   */
  static validateRekeyTransaction(
    fromAddress: string,
    rekeyToAddress: string,
    wallet: WalletRecord,
    networkId?: NetworkId,
  ): Promise<string[]> {
    return validateRekey(fromAddress, rekeyToAddress, wallet, networkId);
  }

  static sendRekeyTransaction(
    input: RekeyInput,
    { address }: SigningAccount,
    pin?: string,
    callbacks?: SigningCallbacks,
  ): Promise<SendOutcome> {
    return sendOnce(rekeyOf(input), { address, pin, callbacks });
  }

  static sendRekeyReverseTransaction(
    input: RekeyReverseInput,
    { address }: SigningAccount,
    pin?: string,
    callbacks?: SigningCallbacks,
  ): Promise<SendOutcome> {
    return sendOnce(rekeyOf(input), { address, pin, callbacks });
  }
}
