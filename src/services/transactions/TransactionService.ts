import type { AccountRecord, WalletRecord } from '../accounts/types';
import type { NetworkId } from '../network/networks';
import type {
  BuiltTransaction,
  RekeyInput,
  RekeyReverseInput,
  SigningCallbacks,
  SingleTransaction,
  TransactionCostEstimate,
  TransactionRequest,
} from './types';

/** Signing reads only the address; the kind decides who can sign. */
export type SigningAccount = Pick<AccountRecord, 'address'>;

const unfinished = (): never => {
  throw new Error('The transaction service is not built yet');
};

/** Turns requests into transactions on the chain, each exactly once. */
export class TransactionService {
  static async buildTransaction(request: TransactionRequest): Promise<BuiltTransaction> {
    return unfinished();
  }

  /** Builds, signs, submits and confirms; gives the transaction id. */
  static async sendTransaction(
    request: TransactionRequest,
    account: SigningAccount,
    pin?: string,
    callbacks?: SigningCallbacks,
  ): Promise<string> {
    return unfinished();
  }

  /** Readable messages, empty when the transfer may go ahead. */
  static async validateTransaction(
    request: TransactionRequest,
    account: AccountRecord,
  ): Promise<string[]> {
    return unfinished();
  }

  static async estimateTransactionCost(
    request: TransactionRequest,
  ): Promise<TransactionCostEstimate> {
    return unfinished();
  }

  static async buildRekeyTransaction(input: RekeyInput): Promise<SingleTransaction> {
    return unfinished();
  }

  static async buildRekeyReverseTransaction(input: RekeyReverseInput): Promise<SingleTransaction> {
    return unfinished();
  }

  static async buildVerificationTransaction(input: {
    signerAddress: string;
    networkId?: NetworkId;
  }): Promise<SingleTransaction> {
    return unfinished();
  }

  static async validateRekeyTransaction(
    fromAddress: string,
    rekeyToAddress: string,
    wallet: Pick<WalletRecord, 'accounts'>,
    networkId?: NetworkId,
  ): Promise<string[]> {
    return unfinished();
  }

  static async sendRekeyTransaction(
    input: RekeyInput,
    account: SigningAccount,
    pin?: string,
    callbacks?: SigningCallbacks,
  ): Promise<string> {
    return unfinished();
  }

  static async sendRekeyReverseTransaction(
    input: RekeyReverseInput,
    account: SigningAccount,
    pin?: string,
    callbacks?: SigningCallbacks,
  ): Promise<string> {
    return unfinished();
  }
}
