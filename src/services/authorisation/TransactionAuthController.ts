import { bytesToBase64, type Transaction } from 'algosdk';

import { findCause, toError } from '@/utils/errors/errorCauses';
import { withErrorContext } from '@/utils/errors/withErrorContext';
import { AuthenticationRequiredError, LedgerUserRejectedError } from '@/services/model/errors';
import { AccountType, type LedgerAccountRecord } from '@/services/model/types';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { canAskForBiometrics } from '@/services/keyStore/biometrics';
import { checkPin } from '@/services/keyStore/checkPin';
import { pinAttempts } from '@/services/keyStore/pin/PinAttempts';
import { SecureKeyManager } from '@/services/secure/SecureKeyManager';
import type { Signer } from '@/services/secure/signers';
import type { RemoteSignerRequest, RemoteSignerResponse } from '@/services/signer/protocol';
import { SigningCancelledError } from '@/services/transactions/cancellation';
import { HigherFeeError } from '@/services/transactions/create/fees';
import { networkOfRequest } from '@/services/transactions/requestNetwork';
import { requestKinds } from '@/services/transactions/requests';
import { explainFailure, withoutContext } from '@/services/transactions/send/explainFailure';
import type {
  SigningCallbacks,
  SigningRequest,
  SigningResult,
} from '@/services/transactions/types';
import { initialAuthState, type TransactionAuthState } from './authState';
import { askingOnce, locateKey } from './keyLocation';
import { explainLedgerFailure } from './ledger/explainLedgerFailure';
import { ledgerProgress } from './ledger/ledgerProgress';
import { askSigner, type Question } from './remote/askSigner';
import { unifiedSigner } from './unifiedSigner';

/** Everything that belongs to one flow. Late work compares its own with the current one. */
interface Flow {
  request: SigningRequest;
  askSigner: () => Promise<Signer>;
  /** Ends what was not submitted yet, and the wait for what was. */
  stop: AbortController;
  /** The account on this phone whose key signs. */
  accountId?: string;
  /** The account on a Ledger whose key signs. */
  ledger?: LedgerAccountRecord;
  /** What the phone with the key is asked. */
  question?: Question;
  onAsked?: () => void;
  /** What it has answered, in base64. */
  signedTransactions?: string[];
  signature?: Promise<SigningResult>;
  isVerifyingPin: boolean;
  isSigning: boolean;
  /**
   * Grows with each signature. PIN and fingerprint may be under way at once: the first one to succeed
   * starts the signature, and the other finds the number changed.
   */
  signatures: number;
  /** It can't be taken back any more. */
  isSubmitted: boolean;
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
    const flow: Flow = {
      request,
      askSigner: askingOnce(request.account.address, networkOfRequest(request)),
      stop: new AbortController(),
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

  private async chooseAuthorisation(flow: Flow): Promise<void> {
    const [{ keyLocation, keyHolder, cannotSignReason }, canRecognise] = await withErrorContext(
      'Failed to determine auth requirements',
      () => Promise.all([locateKey(flow.request.account, flow.askSigner()), canAskForBiometrics()]),
    );
    if (this.flow !== flow) return;
    if (keyLocation === 'none') throw new Error(cannotSignReason);
    const isLocal = keyLocation === 'phone';
    if (isLocal) flow.accountId = keyHolder?.id;
    if (keyHolder?.type === AccountType.LEDGER) flow.ledger = keyHolder;
    this.update(flow, {
      state: 'authenticating',
      requiresPin: isLocal,
      requiresBiometric: isLocal && canRecognise,
      biometricAvailable: canRecognise,
      isLedgerFlow: keyLocation === 'ledger',
      isRemoteSignerFlow: keyLocation === 'remote',
      remoteSignerStatus: keyLocation === 'remote' ? 'displaying_request' : 'idle',
    });
    if (keyLocation === 'ledger') void this.sign(flow);
    if (keyLocation === 'remote')
      await new Promise<void>((resolve) => {
        flow.onAsked = resolve;
        void this.sign(flow).then(resolve);
      });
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
      if (isRight && flow.signatures === signatures) void this.sign(flow, pin);
      if (!isRight) {
        const error = new Error(`Incorrect PIN. ${pinAttempts.attemptsLeft} attempts remaining.`);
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
    const { wrongPins, isLockedOut: isPaused } = pinAttempts;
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
    void this.sign(flow);
    return true;
  }

  private awaitsUser(flow: Flow): boolean {
    return this.state.state === 'authenticating' && !flow.isVerifyingPin && !flow.isSigning;
  }

  /** The PIN goes to the signer alone and is kept nowhere. */
  private async sign(flow: Flow, pin?: string): Promise<void> {
    if (this.flow !== flow || flow.isSigning) return;
    flow.isSigning = true;
    flow.signatures++;
    const callbacks = this.callbacksOf(flow);
    try {
      if (flow.ledger) {
        const device = await SecureKeyManager.ensureLedgerDeviceReady(flow.ledger, callbacks);
        this.update(flow, { ledgerStatus: 'ready', ledgerDevice: device });
      }
    } catch (error) {
      return this.finish(flow, { success: false, error: toError(error) });
    }
    this.update(flow, {
      state: 'signing',
      error: null,
      ledgerError: null,
      signingProgress: null,
    });
    const request = { ...flow.request, pin, signer: flow.askSigner() };
    flow.signature = unifiedSigner.signTransaction(request, callbacks);
    await flow.signature;
  }

  private callbacksOf(flow: Flow): SigningCallbacks {
    return {
      ...ledgerProgress((changes) => this.update(flow, changes)),
      signal: flow.stop.signal,
      ...(this.state.isRemoteSignerFlow && {
        signRemotely: (transactions, signer) => this.askSigner(flow, transactions, signer),
      }),
      onNetworkSubmit: () => {
        flow.isSubmitted = true;
        this.update(flow, { state: 'processing', signingProgress: null });
      },
      onComplete: (result) => this.finish(flow, result),
    };
  }

  private async askSigner(flow: Flow, transactions: readonly Transaction[], signer: Signer) {
    const { account, type } = flow.request;
    const { description } = requestKinds[type];
    const order = { transactions, signer, description, address: account.address };
    const signed = await askSigner(order, flow.stop.signal, (question) => {
      flow.question = question;
      this.update(flow, {
        remoteSignerStatus: 'displaying_request',
        remoteSignerRequest: question.request,
      });
      flow.onAsked?.();
    });
    flow.signedTransactions = signed.map(bytesToBase64);
    return signed;
  }

  private finish(flow: Flow, result: SigningResult): void {
    flow.isSigning = false;
    if (this.flow !== flow) return;
    const { isLedgerFlow, isRemoteSignerFlow } = this.state;
    const { error } = result;
    if (!error) {
      this.update(flow, {
        state: 'completed',
        ledgerStatus: isLedgerFlow ? 'ready' : 'idle',
        remoteSignerStatus: 'idle',
        result: { signedTransactions: flow.signedTransactions, ...result },
      });
    } else if (isRemoteSignerFlow) {
      this.update(flow, {
        state: 'error',
        remoteSignerStatus: 'error',
        remoteSignerError: explainFailure(error),
        error: withoutContext(error),
        result,
      });
    } else if (flow.isSubmitted || result.outcome || findCause(error, HigherFeeError)) {
      this.update(flow, { state: 'error', error, result });
    } else if (isLedgerFlow && findCause(error, LedgerUserRejectedError)) {
      this.reject(flow, 'Transaction cancelled by user');
    } else {
      this.update(flow, {
        state: 'authenticating',
        ledgerStatus: 'error',
        ledgerError: explainLedgerFailure(error),
        signingProgress: null,
        result,
      });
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
    this.flow?.stop.abort();
  }

  resetAfterDismiss(): void {
    this.endFlow();
    this.publish(initialAuthState);
  }

  /** Does nothing while the device is waited for anyway. */
  retryLedgerConnection(): void {
    if (this.flow?.ledger) void this.sign(this.flow);
  }

  startRemoteSignerScan(): void {
    if (this.flow?.question) this.update(this.flow, { remoteSignerStatus: 'waiting_signature' });
  }

  /** Back to the code, for a signer that has not read it yet. */
  showRemoteSignerRequest(): void {
    if (this.flow?.question) this.update(this.flow, { remoteSignerStatus: 'displaying_request' });
  }

  async processRemoteSignerResponse(response: RemoteSignerResponse): Promise<void> {
    const { flow } = this;
    if (!flow || !this.state.remoteSignerRequest) throw new Error('No active remote signer flow');
    const { question } = flow;
    if (!question) return; // it is answered already
    flow.question = undefined;
    this.update(flow, { remoteSignerStatus: 'processing_response' });
    await question.answer(response);
    await flow.signature;
  }

  cancelRemoteSignerFlow(): void {
    const { flow } = this;
    if (flow && this.state.isRemoteSignerFlow && !flow.isSubmitted)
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
    flow?.stop.abort();
  }

  private update(flow: Flow, changes: Partial<TransactionAuthState>): void {
    if (this.flow === flow) this.publish({ ...this.state, ...changes });
  }

  private publish(state: TransactionAuthState): void {
    this.state = state;
    for (const listener of [...this.listeners]) listener(state);
  }
}
