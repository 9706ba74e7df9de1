import type { Person } from '~/devnet/people';

const SIGNER_PIN = '271828';

export type SignerPhone = Awaited<ReturnType<typeof startSignerPhone>>;

/** Loads a second copy of the app's modules, with separate stores and keys. Call it before loading the wallet's. */
export async function startSignerPhone() {
  let app!: Awaited<ReturnType<typeof load>>;
  await jest.isolateModulesAsync(async () => void (app = await load()));
  await app.AccountSecureStorage.storePin(SIGNER_PIN);

  return {
    importAccount: ({ mnemonic }: Person) =>
      app.MultiAccountWalletService.importStandardAccount({ mnemonic }),

    /** Returns the encoded response to an encoded request. */
    async signRequest(text: string): Promise<string> {
      const accounts = await app.MultiAccountWalletService.getAllAccounts();
      const { validateRequest } = app.useRemoteSignerStore.getState();
      const { request, refusal } = app.readRequest(text, accounts, validateRequest);
      if (refusal) throw new Error(`The signer phone says: ${refusal.join(': ')}`);
      const response = await app.RemoteSignerService.signRequest(request, SIGNER_PIN);
      return app.RemoteSignerService.encodePayload(response);
    },
  };
}

const load = async () => ({
  ...(await import('../../src/services/keyStore/AccountSecureStorage')),
  ...(await import('../../src/services/accounts/MultiAccountWalletService')),
  ...(await import('../../src/services/signer/RemoteSignerService')),
  ...(await import('../../src/stores/remoteSignerStore')),
  ...(await import('../../src/screens/signerMode/request/readRequest')),
});
