import type {
  SigningCallbacks,
  SigningRequest,
  SigningResult,
  TransactionCostEstimate,
} from './types';

const unfinished = (): never => {
  throw new Error('The signer is not built yet');
};

export class RemoteSignerRequiredError extends Error {
  override readonly name = 'RemoteSignerRequiredError';
}

/** Carries out a signing request once its user is authenticated. */
export class UnifiedTransactionSigner {
  private static instance?: UnifiedTransactionSigner;

  static getInstance(): UnifiedTransactionSigner {
    return (this.instance ??= new UnifiedTransactionSigner());
  }

  /** Never rejects: every failure is in the result. */
  async signTransaction(
    request: SigningRequest,
    callbacks?: SigningCallbacks,
  ): Promise<SigningResult> {
    return unfinished();
  }

  validateRequest(request: SigningRequest): void {
    unfinished();
  }

  async estimateTransactionCost(request: SigningRequest): Promise<TransactionCostEstimate> {
    return unfinished();
  }

  async validateTransaction(request: SigningRequest): Promise<string[]> {
    return unfinished();
  }
}

export const unifiedSigner = UnifiedTransactionSigner.getInstance();
