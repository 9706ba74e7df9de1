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
import { explainFailure, withoutContext } from '@/services/transactions/explainFailure';
import type {
  SigningCallbacks,
  SigningRequest,
  SigningResult,
} from '@/services/transactions/types';
import { initialAuthState, type TransactionAuthState } from './authState';
import { createSignerLookup, findKeyLocation } from './keyLocation';
import { explainLedgerFailure } from './ledger/explainLedgerFailure';
import { createLedgerCallbacks } from './ledger/createLedgerCallbacks';
import { requestRemoteSignatures, type PendingRequest } from './remote/requestRemoteSignatures';
import { unifiedSigner } from './unifiedSigner';

/** The data of one signing flow. Asynchronous code checks that its flow is still the current one. */
interface Flow {
  request: SigningRequest;
  findSigner: () => Promise<Signer>;
  /** Cancels what hasn't been submitted yet, and stops waiting for the outcome of what has. */
  abortController: AbortController;
  /** The id of the account whose key signs, if it is on this phone. */
  accountId?: string;
  /** The account whose key signs, if it is on a Ledger. */
  ledger?: LedgerAccountRecord;
  /** The request to the signer phone, until it has responded. */
  pendingRequest?: PendingRequest;
  onRequestShown?: () => void;
  /** The transactions that the signer phone has signed, in Base64. */
  signedTransactions?: string[];
  signature?: Promise<SigningResult>;
  isVerifyingPin: boolean;
  isSigning: boolean;
  /**
   * PIN and biometrics may be checked at the same time. The first one to succeed starts signing and increases this
   * number, by which the other one notices it.
   */
  signingAttempts: number;
  isSubmitted: boolean;
  unsubscribePinAttempts?: () => void;
}

type Listener = (state: TransactionAuthState) => void;

/** Controls the signing flow of a screen, from authentication to the outcome. There is only one flow at a time. */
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
      findSigner: createSignerLookup(request.account.address, networkOfRequest(request)),
      abortController: new AbortController(),
      isVerifyingPin: false,
      isSigning: false,
      signingAttempts: 0,
      isSubmitted: false,
    };
    this.flow = flow;
    this.publish(initialAuthState);
    flow.unsubscribePinAttempts = pinAttempts.subscribe(() => this.updatePinAttempts(flow));
    this.updatePinAttempts(flow);
    try {
      await this.chooseAuthorisation(flow);
    } catch (error) {
      this.update(flow, { state: 'error', error: toError(error) });
    }
  }

  private async chooseAuthorisation(flow: Flow): Promise<void> {
    const [{ keyLocation, keyHolder, cannotSignReason }, canUseBiometrics] = await withErrorContext(
      'Failed to determine auth requirements',
      () =>
        Promise.all([
          findKeyLocation(flow.request.account, flow.findSigner()),
          canAskForBiometrics(),
        ]),
    );
    if (this.flow !== flow) return;
    if (keyLocation === 'none') throw new Error(cannotSignReason);
    const isLocal = keyLocation === 'phone';
    if (isLocal) flow.accountId = keyHolder?.id;
    if (keyHolder?.type === AccountType.LEDGER) flow.ledger = keyHolder;
    this.update(flow, {
      state: 'authenticating',
      requiresPin: isLocal,
      requiresBiometric: isLocal && canUseBiometrics,
      biometricAvailable: canUseBiometrics,
      isLedgerFlow: keyLocation === 'ledger',
      isRemoteSignerFlow: keyLocation === 'remote',
      remoteSignerStatus: keyLocation === 'remote' ? 'displaying_request' : 'idle',
    });
    if (keyLocation === 'ledger') void this.sign(flow);
    if (keyLocation === 'remote')
      await new Promise<void>((resolve) => {
        flow.onRequestShown = resolve;
        void this.sign(flow).then(resolve);
      });
  }

  /** Returns whether the PIN was right. */
  async authenticateWithPin(pin: string): Promise<boolean> {
    if (this.state.isLocked)
      throw new Error('Authentication is locked due to too many failed attempts');
    const flow = this.flow;
    if (!flow || !this.isWaitingForUser(flow)) return false;
    const { signingAttempts } = flow;
    flow.isVerifyingPin = true;
    try {
      const isRight = await checkPin(pin);
      if (this.flow !== flow) return false;
      if (isRight && flow.signingAttempts === signingAttempts) void this.sign(flow, pin);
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

  /** Called when the count of failed attempts changes, also by other screens, and when a lockout ends. */
  private updatePinAttempts(flow: Flow): void {
    const { wrongPins, isLockedOut } = pinAttempts;
    const wasReset = wrongPins === 0 && this.state.state === 'authenticating';
    this.update(flow, {
      pinAttempts: wrongPins,
      isLocked: isLockedOut,
      ...(wasReset && { error: null }),
    });
  }

  /** Returns whether the user was recognised. If not, they can still enter the PIN. */
  async authenticateWithBiometrics(): Promise<boolean> {
    if (!this.state.biometricAvailable) throw new Error('Biometric authentication not available');
    const flow = this.flow;
    if (!flow?.accountId || !this.isWaitingForUser(flow)) return false;
    const { signingAttempts } = flow;
    try {
      const prompt = 'Authenticate to sign transaction';
      await AccountSecureStorage.releaseWithBiometrics(flow.accountId, prompt);
    } catch (error) {
      if (
        !(error instanceof AuthenticationRequiredError) &&
        flow.signingAttempts === signingAttempts
      )
        this.update(flow, { state: 'error', error: toError(error) });
      return false;
    }
    if (this.flow !== flow || flow.signingAttempts !== signingAttempts) return false;
    void this.sign(flow);
    return true;
  }

  private isWaitingForUser(flow: Flow): boolean {
    return this.state.state === 'authenticating' && !flow.isVerifyingPin && !flow.isSigning;
  }

  /** The PIN is only passed on, never stored. */
  private async sign(flow: Flow, pin?: string): Promise<void> {
    if (this.flow !== flow || flow.isSigning) return;
    flow.isSigning = true;
    flow.signingAttempts++;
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
    const request = { ...flow.request, pin, signer: flow.findSigner() };
    flow.signature = unifiedSigner.signTransaction(request, callbacks);
    await flow.signature;
  }

  private callbacksOf(flow: Flow): SigningCallbacks {
    return {
      ...createLedgerCallbacks((changes) => this.update(flow, changes)),
      signal: flow.abortController.signal,
      ...(this.state.isRemoteSignerFlow && {
        signRemotely: (transactions, signer) => this.signRemotely(flow, transactions, signer),
      }),
      onNetworkSubmit: () => {
        flow.isSubmitted = true;
        this.update(flow, { state: 'processing', signingProgress: null });
      },
      onComplete: (result) => this.finish(flow, result),
    };
  }

  private async signRemotely(flow: Flow, transactions: readonly Transaction[], signer: Signer) {
    const { account, type } = flow.request;
    const { description } = requestKinds[type];
    const params = { transactions, signer, description, address: account.address };
    const signed = await requestRemoteSignatures(
      params,
      flow.abortController.signal,
      (pendingRequest) => {
        flow.pendingRequest = pendingRequest;
        this.update(flow, {
          remoteSignerStatus: 'displaying_request',
          remoteSignerRequest: pendingRequest.request,
        });
        flow.onRequestShown?.();
      },
    );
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
      this.endAsCancelled(flow, 'Transaction cancelled by user');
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

  /** Returns false if the transaction was already submitted. Its outcome will then still be reported. */
  cancel(): boolean {
    if (this.flow?.isSubmitted && this.state.state === 'processing') return false;
    this.resetAfterDismiss();
    return true;
  }

  /** Stops waiting for a slow network. A submitted transaction continues, and its current state is reported. */
  stopWaiting(): void {
    this.flow?.abortController.abort();
  }

  resetAfterDismiss(): void {
    this.endFlow();
    this.publish(initialAuthState);
  }

  /** Does nothing while a connection attempt is still running. */
  retryLedgerConnection(): void {
    if (this.flow?.ledger) void this.sign(this.flow);
  }

  startRemoteSignerScan(): void {
    if (this.flow?.pendingRequest)
      this.update(this.flow, { remoteSignerStatus: 'waiting_signature' });
  }

  /** Shows the QR code again, if the signer phone hasn't scanned it yet. */
  showRemoteSignerRequest(): void {
    if (this.flow?.pendingRequest)
      this.update(this.flow, { remoteSignerStatus: 'displaying_request' });
  }

  async processRemoteSignerResponse(response: RemoteSignerResponse): Promise<void> {
    const { flow } = this;
    if (!flow || !this.state.remoteSignerRequest) throw new Error('No active remote signer flow');
    const { pendingRequest } = flow;
    if (!pendingRequest) return; // already responded
    flow.pendingRequest = undefined;
    this.update(flow, { remoteSignerStatus: 'processing_response' });
    await pendingRequest.respond(response);
    await flow.signature;
  }

  cancelRemoteSignerFlow(): void {
    const { flow } = this;
    if (flow && this.state.isRemoteSignerFlow && !flow.isSubmitted)
      this.endAsCancelled(flow, 'Remote signing cancelled by user');
  }

  getRemoteSignerRequest(): RemoteSignerRequest | null {
    return this.state.remoteSignerRequest;
  }

  /** Call this when the screen closes. */
  cleanup(): void {
    this.resetAfterDismiss();
  }

  private endAsCancelled(flow: Flow, message: string): void {
    if (this.flow !== flow) return;
    const { isLedgerFlow, isRemoteSignerFlow } = this.state;
    this.endFlow();
    const error = new SigningCancelledError(message);
    this.publish({ ...initialAuthState, isLedgerFlow, isRemoteSignerFlow, state: 'error', error });
  }

  private endFlow(): void {
    const flow = this.flow;
    this.flow = undefined;
    flow?.unsubscribePinAttempts?.();
    flow?.abortController.abort();
  }

  private update(flow: Flow, changes: Partial<TransactionAuthState>): void {
    if (this.flow === flow) this.publish({ ...this.state, ...changes });
  }

  private publish(state: TransactionAuthState): void {
    this.state = state;
    for (const listener of [...this.listeners]) listener(state);
  }
}
