import type Algorand from '@ledgerhq/hw-app-algorand';
import type Transport from '@ledgerhq/hw-transport';
import { Address, type Transaction } from 'algosdk';

import { getEd25519 } from '@/utils/codecs/ed25519';
import { wait } from '@/utils/async/wait';
import {
  LedgerAccountError,
  LedgerAppNotOpenError,
  LedgerDeviceNotConnectedError,
} from '@/services/model/errors';
import {
  requestAppInfo,
  compareVersions,
  whenDeviceIdle,
  withResponseTimeout,
  parseAppInfo,
} from '@/services/ledger/appInfo';
import { getDerivationPath, requireRange } from './derivation';
import { ensureTransactionInstance, readSignature } from './signature';
import {
  isLedgerSigningInProgress,
  setLedgerSigningInProgress,
} from '@/services/ledger/signingFlag';
import { isLocked, normalizeLedgerError } from '@/services/ledger/transport/transportErrors';
import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import type {
  LedgerAppInfo,
  LedgerDerivedAccount,
  LedgerSignResult,
  LedgerWindowOptions,
} from '@/services/ledger/types';

const DEFAULT_MIN_VERSION = '1.0.0';

interface AppCheck {
  requireAppOpen?: boolean;
  minVersion?: string;
  /** The number of attempts before an error is thrown. */
  attempts?: number;
}

/** The Algorand app on the connected device. The device must already be connected. */
export class LedgerAlgorandService {
  private static readonly instance = new LedgerAlgorandService();

  static getInstance(): LedgerAlgorandService {
    return LedgerAlgorandService.instance;
  }

  static isCurrentlySigningTransaction(): boolean {
    return isLedgerSigningInProgress();
  }

  /** Rejects if the device doesn't respond or, with `requireAppOpen`, if another app is open. */
  async verifyApp({
    requireAppOpen = false,
    minVersion = DEFAULT_MIN_VERSION,
    attempts = 3,
  }: AppCheck = {}): Promise<LedgerAppInfo> {
    // Another command would disturb the signing, and the app must be open for that anyway
    if (isLedgerSigningInProgress()) return { name: 'Algorand', version: '2.1.14' };
    const transport = this.getActiveTransport();
    for (let attempt = 1; ; attempt++) {
      try {
        const app = await this.getAppAndVersion(transport);
        if (requireAppOpen && app.name.toLowerCase() !== 'algorand') {
          throw new LedgerAppNotOpenError(
            `${app.name} app is open instead of Algorand app. Please open the Algorand app on your Ledger device.`,
          );
        }
        if (compareVersions(app.version, minVersion) < 0)
          console.warn(`Ledger Algorand app ${app.version} is older than ${minVersion}`);
        return app;
      } catch (error) {
        if (error instanceof LedgerAppNotOpenError || attempt >= attempts) throw error;
        await wait(attempt * 1_000);
      }
    }
  }

  async getAppAndVersion(transport: Transport): Promise<LedgerAppInfo> {
    const answer = await requestAppInfo(transport).catch((cause) => {
      throw isLocked(cause)
        ? new LedgerAccountError('Ledger device is locked', 'LEDGER_DEVICE_LOCKED', { cause })
        : new LedgerAccountError(
            'Failed to communicate with Ledger device',
            'LEDGER_COMMUNICATION_ERROR',
            { cause },
          );
    });
    return parseAppInfo(answer);
  }

  getActiveTransport(): Transport {
    const transport = ledgerTransportService.getTransport();
    if (transport) return transport;
    throw new LedgerDeviceNotConnectedError(
      'No active Ledger transport. Connect to the device first.',
    );
  }

  /** Checks that the app is open, and returns a client for it. */
  async getApp(options?: AppCheck): Promise<Algorand> {
    const transport = this.getActiveTransport();
    await this.verifyApp({ ...options, requireAppOpen: true });
    const { default: AlgorandApp } = await import('@ledgerhq/hw-app-algorand');
    return new AlgorandApp(transport as never); // the package has its own copy of the transport's type
  }

  async deriveAccount(
    derivationIndex: number,
    { displayOnDevice = false }: { displayOnDevice?: boolean } = {},
  ): Promise<LedgerDerivedAccount> {
    const app = await this.getApp();
    return derive(app, derivationIndex, displayOnDevice);
  }

  /** Derives the accounts of consecutive indexes. */
  async deriveAccounts(
    startIndex: number,
    count: number,
    { displayFirst = false, onDerived }: LedgerWindowOptions = {},
  ): Promise<LedgerDerivedAccount[]> {
    requireRange(startIndex, count);
    const app = await this.getApp();
    const accounts: LedgerDerivedAccount[] = [];
    for (let i = 0; i < count; i++) {
      const account = await derive(app, startIndex + i, displayFirst && i === 0);
      accounts.push(account);
      onDerived?.(account);
    }
    return accounts;
  }

  /** Shows the address on the device, so that the user can compare it. */
  async verifyAddressOnDevice(derivationIndex: number, expectedAddress?: string) {
    const { address, publicKey } = await this.deriveAccount(derivationIndex, {
      displayOnDevice: true,
    });
    const matches = expectedAddress === undefined ? undefined : address === expectedAddress;
    return { address, publicKey, matches };
  }

  /** Rejects if the connected device doesn't have the key of the address. Needs no confirmation on the device. */
  async requireKey(address: string, derivationIndex: number, check?: AppCheck): Promise<void> {
    await requireKeyOf(address, await this.getApp(check), derivationIndex);
  }

  async signTransaction(request: {
    transaction: Transaction | Uint8Array;
    derivationIndex: number;
    /** The account whose key signs. The sender by default. */
    signerAddress?: string;
  }): Promise<LedgerSignResult> {
    if (isLedgerSigningInProgress()) {
      throw new LedgerAccountError(
        'Your Ledger still asks about another transaction. Answer it there first.',
        'LEDGER_BUSY',
      );
    }
    setLedgerSigningInProgress(true);
    try {
      const { derivationIndex } = request;
      const app = await this.getApp();
      const path = getDerivationPath(derivationIndex);
      const transaction = ensureTransactionInstance(request.transaction);
      const signerAddress = request.signerAddress || transaction.sender.toString();
      await requireKeyOf(signerAddress, app, derivationIndex);
      const message = Buffer.from(transaction.toByte()).toString('hex');
      const answer = await whenDeviceIdle(app.transport, () => app.sign(path, message));
      const signature = readSignature(answer.signature);
      // A manipulated device can report any public key, but it can't sign for it
      const { publicKey } = Address.fromString(signerAddress);
      if (!getEd25519().verify(signature, transaction.bytesToSign(), publicKey))
        throw wrongDevice();
      const signedTransaction = transaction.attachSignature(signerAddress, signature);
      return { txID: transaction.txID(), signature, signedTransaction };
    } catch (error) {
      console.error('Ledger signTransaction error:', error);
      throw normalizeLedgerError(error);
    } finally {
      setLedgerSigningInProgress(false);
    }
  }
}

async function derive(
  app: Algorand,
  derivationIndex: number,
  displayOnDevice: boolean,
): Promise<LedgerDerivedAccount> {
  const derivationPath = getDerivationPath(derivationIndex);
  try {
    const answer = whenDeviceIdle(app.transport, () =>
      app.getAddress(derivationPath, displayOnDevice),
    );
    const { address, publicKey } = await (displayOnDevice ? answer : withResponseTimeout(answer));
    return { address, publicKey, derivationPath, derivationIndex };
  } catch (error) {
    throw normalizeLedgerError(error);
  }
}

/** Over USB, all Ledgers of one model have the same id, so this checks that the right one is connected. */
async function requireKeyOf(address: string, app: Algorand, index: number): Promise<void> {
  if ((await derive(app, index, false)).address === address) return;
  throw wrongDevice();
}

const wrongDevice = () =>
  new LedgerAccountError(
    'This Ledger does not hold the key of this account. Connect the one it was added with.',
    'LEDGER_INVALID_DEVICE',
  );

export const ledgerAlgorandService = LedgerAlgorandService.getInstance();
