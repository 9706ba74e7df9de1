import { findCause, toError } from '@/utils/errors/errorCauses';
import { AuthenticationRequiredError, LedgerUserRejectedError } from '@/services/model/errors';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { canAskForBiometrics } from '@/services/keyStore/biometrics';
import { checkPin } from '@/services/keyStore/checkPin';
import { pinAttempts } from '@/services/keyStore/pin/PinAttempts';
import type { RemoteSignerRequest, RemoteSignerResponse } from '@/services/signer/protocol';
import { initialAuthState, type TransactionAuthState } from './authState';
import { SigningCancelledError } from '@/services/transactions/cancellation';
import { ledgerFlow } from './ledger/ledgerFlow';
import { remoteSignerFlow } from './remote/remoteSignerFlow';
import type { LedgerFlow, RemoteSignerFlow } from './deviceFlows';
import { HigherFeeError } from '@/services/transactions/create/fees';
import { explainFailure } from '@/services/transactions/send/explainFailure';
import { locateKey } from './keyLocation';
import { networkOfRequest } from '@/services/transactions/requestNetwork';
import type { SigningRequest, SigningResult, SigningStep } from '@/services/transactions/types';
import { unifiedSigner } from './unifiedSigner';

/** Everything that belongs to one flow. Late work compares its own with the current one. */
interface Flow {
  request: SigningRequest;
  /** The account on this phone whose key signs. */
  accountId?: string;
  ledger?: LedgerFlow;
  remoteSigner?: RemoteSignerFlow;
  isVerifyingPin: boolean;
  isSigning: boolean;
  /**
   * Grows with each signature. PIN and fingerprint may be under way at once: the first one to succeed
   * starts the signature, and the other finds the number changed.
   */
  signatures: number;
  /** It can't be taken back any more. */
  isSubmitted: boolean;
  /** Ends the wait for what was submitted. */
  leave: () => void;
  whenLeft: Promise<void>;
  stopCounting?: () => void;
}

type Listener = (state: TransactionAuthState) => void;

/** Leads one signing flow at a time from authentication to its outcome, for the screen that owns it. */
export class TransactionAuthController {
  private state = initialAuthState;
  private flow?: Flow;
  private readonly listeners = new Set<Listener>();

  subscribe(listener: Listener): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  getState(): TransactionAuthState {
    return this.state;
  }

  async initializeSigningFlow(request: SigningRequest): Promise<void> {
    this.endFlow();
    let leave = () => {};
    const whenLeft = new Promise<void>((resolve) => (leave = resolve));
    const flow: Flow = {
      request,
      leave,
      whenLeft,
      isVerifyingPin: false,
      isSigning: false,
      signatures: 0,
      isSubmitted: false,
    };
    this.flow = flow;
    this.publish(initialAuthState);
    flow.stopCounting = pinAttempts.subscribe(() => this.showAttempts(flow));
    this.showAttempts(flow);
    try {
      await this.chooseAuthorisation(flow);
    } catch (error) {
      this.update(flow, { state: 'error', error: toError(error) });
    }
  }

  /** Who signs is decided for the request's own network. */
  private async chooseAuthorisation(flow: Flow): Promise<void> {
    const { request } = flow;
    const [key, biometricAvailable] = await Promise.all([
      locateKey(request.account, networkOfRequest(request)),
      canAskForBiometrics(),
    ]);
    if (this.flow !== flow) return;
    const isLocal = key.place === 'phone';
    flow.accountId = isLocal ? key.accountId : undefined;
    this.update(flow, {
      state: 'authenticating',
      requiresPin: isLocal,
      biometricAvailable: isLocal && biometricAvailable && flow.accountId !== undefined,
      isLedgerFlow: key.place === 'ledger',
      isRemoteSignerFlow: key.place === 'remote',
    });
    if (key.place === 'ledger') {
      flow.ledger = ledgerFlow(this.seenByDevice(flow), key.signer);
      await flow.ledger.start();
    } else if (key.place === 'remote') {
      flow.remoteSigner = remoteSignerFlow(this.seenByDevice(flow));
      await flow.remoteSigner.start();
    }
  }

  /** True when the PIN was right. */
  async authenticateWithPin(pin: string): Promise<boolean> {
    if (this.state.isLocked)
      throw new Error('Authentication is locked due to too many failed attempts');
    const flow = this.flow;
    if (!flow || !this.awaitsUser(flow)) return false;
    const { signatures } = flow;
    flow.isVerifyingPin = true;
    try {
      const isRight = await checkPin(pin);
      if (this.flow !== flow) return false;
      if (isRight && flow.signatures === signatures) this.sign(flow, pin);
      if (!isRight) {
        const error = new Error(`Incorrect PIN. ${pinAttempts.left} attempts remaining.`);
        this.update(flow, { error, ledgerError: null });
      }
      return isRight;
    } catch (error) {
      this.update(flow, { state: 'error', error: toError(error) });
      return false;
    } finally {
      flow.isVerifyingPin = false;
    }
  }

  /** Other places count too, and a pause ends by itself. */
  private showAttempts(flow: Flow): void {
    const { wrongPins, isPaused } = pinAttempts;
    const isForgotten = wrongPins === 0 && this.state.state === 'authenticating';
    this.update(flow, {
      pinAttempts: wrongPins,
      isLocked: isPaused,
      ...(isForgotten && { error: null }),
    });
  }

  /** True when the user passed. Who doesn't can still enter the PIN. */
  async authenticateWithBiometrics(): Promise<boolean> {
    if (!this.state.biometricAvailable) throw new Error('Biometric authentication not available');
    const flow = this.flow;
    if (!flow?.accountId || !this.awaitsUser(flow)) return false;
    const { signatures } = flow;
    try {
      const prompt = 'Authenticate to sign transaction';
      await AccountSecureStorage.releaseWithBiometrics(flow.accountId, prompt);
    } catch (error) {
      if (!(error instanceof AuthenticationRequiredError) && flow.signatures === signatures)
        this.update(flow, { state: 'error', error: toError(error) });
      return false;
    }
    if (this.flow !== flow || flow.signatures !== signatures) return false;
    this.sign(flow);
    return true;
  }

  private awaitsUser(flow: Flow): boolean {
    return this.state.state === 'authenticating' && !flow.isVerifyingPin && !flow.isSigning;
  }

  /** The PIN goes to the signer alone and is kept nowhere. */
  private sign(flow: Flow, pin?: string): void {
    if (this.flow !== flow || flow.isSigning) return;
    flow.isSigning = true;
    flow.signatures++;
    this.update(flow, {
      state: 'signing',
      error: null,
      ledgerError: null,
      signingProgress: null,
    });
    const showProgress = ({ index, total }: SigningStep, message: string) =>
      this.update(flow, {
        signingProgress: { currentStep: index, totalSteps: total, message },
      });
    void unifiedSigner.signTransaction(
      { ...flow.request, pin },
      {
        isCurrent: () => this.flow === flow,
        guidesLedger: flow.ledger !== undefined,
        whenLeft: flow.whenLeft,
        onLedgerPrompt: (step) => {
          this.update(flow, { ledgerStatus: 'waiting_confirmation' });
          showProgress(
            step,
            `Confirm transaction ${step.index} of ${step.total} on your Ledger device`,
          );
        },
        onLedgerSigned: (step) =>
          showProgress(step, `Transaction ${step.index} of ${step.total} signed`),
        onNetworkSubmit: () => this.submitting(flow),
        onComplete: (result) => this.finish(flow, result),
      },
    );
  }

  private submitting(flow: Flow): void {
    flow.isSubmitted = true;
    this.update(flow, { state: 'processing', signingProgress: null });
  }

  private finish(flow: Flow, result: SigningResult): void {
    flow.isSigning = false;
    if (this.flow !== flow) return;
    const { isLedgerFlow } = this.state;
    const { error } = result;
    if (!error) {
      const ledgerStatus = isLedgerFlow ? 'ready' : 'idle';
      this.update(flow, { state: 'completed', ledgerStatus, result });
    } else if (flow.isSubmitted || result.outcome || findCause(error, HigherFeeError)) {
      this.update(flow, { state: 'error', error, result });
    } else if (isLedgerFlow && findCause(error, LedgerUserRejectedError)) {
      this.reject(flow, 'Transaction cancelled by user');
    } else {
      this.update(flow, {
        state: 'authenticating',
        ledgerStatus: 'error',
        ledgerError: explainFailure(error),
        signingProgress: null,
        result,
      });
      flow.ledger?.signingFailed(error);
    }
  }

  /** False when it is too late: the transaction is on its way, and its outcome will be told. */
  cancel(): boolean {
    if (this.flow?.isSubmitted && this.state.state === 'processing') return false;
    this.resetAfterDismiss();
    return true;
  }

  /** For who won't wait for a slow network: what was submitted goes on, and what is known of it is told. */
  stopWaiting(): void {
    this.flow?.leave();
  }

  resetAfterDismiss(): void {
    this.endFlow();
    this.publish(initialAuthState);
  }

  async retryLedgerConnection(): Promise<void> {
    await this.flow?.ledger?.retry();
  }

  startRemoteSignerScan(): void {
    this.flow?.remoteSigner?.startScan();
  }

  showRemoteSignerRequest(): void {
    this.flow?.remoteSigner?.showRequest();
  }

  async processRemoteSignerResponse(response: RemoteSignerResponse): Promise<void> {
    const remoteSigner = this.state.remoteSignerRequest && this.flow?.remoteSigner;
    if (!remoteSigner) throw new Error('No active remote signer flow');
    await remoteSigner.processResponse(response);
  }

  cancelRemoteSignerFlow(): void {
    const flow = this.flow;
    if (flow?.remoteSigner && !flow.isSubmitted)
      this.reject(flow, 'Remote signing cancelled by user');
  }

  getRemoteSignerRequest(): RemoteSignerRequest | null {
    return this.state.remoteSignerRequest;
  }

  /** For the owning screen, when it closes. */
  cleanup(): void {
    this.resetAfterDismiss();
  }

  private reject(flow: Flow, message: string): void {
    if (this.flow !== flow) return;
    const { isLedgerFlow, isRemoteSignerFlow } = this.state;
    this.endFlow();
    const error = new SigningCancelledError(message);
    this.publish({ ...initialAuthState, isLedgerFlow, isRemoteSignerFlow, state: 'error', error });
  }

  private endFlow(): void {
    const flow = this.flow;
    this.flow = undefined;
    flow?.stopCounting?.();
    flow?.ledger?.stop();
    flow?.remoteSigner?.stop();
  }

  private seenByDevice(flow: Flow) {
    return {
      request: flow.request,
      networkId: networkOfRequest(flow.request),
      whenLeft: flow.whenLeft,
      isCurrent: () => this.flow === flow,
      getState: () => this.state,
      update: (changes: Partial<TransactionAuthState>) => this.update(flow, changes),
      sign: () => this.sign(flow),
      submitting: () => this.submitting(flow),
      reject: (message: string) => this.reject(flow, message),
    };
  }

  private update(flow: Flow, changes: Partial<TransactionAuthState>): void {
    if (this.flow === flow) this.publish({ ...this.state, ...changes });
  }

  private publish(state: TransactionAuthState): void {
    this.state = state;
    for (const listener of [...this.listeners]) listener(state);
  }
}
