// The time to sign a group of 16 transactions, relative to the Ed25519 signatures and encodings alone. Decrypting the
// key is measured in keys.mjs.
import 'fake-indexeddb/auto';
import { assignGroupID, makePaymentTxnWithSuggestedParamsFromObject } from 'algosdk';
import nacl from 'tweetnacl';
import '../lib/sources.mjs';
import { median, report, rounds, time } from '../lib/benchmarks.mjs';

const { startDevnet } = await import('../../devnet/devnet.ts');
const { person } = await import('../../devnet/people.ts');

const ROUNDS = rounds(60);
const GROUP = 16;
const PIN = '135791';

async function signing() {
  const devnet = await startDevnet({ port: 0 });
  globalThis.ZUN_DEVNET = devnet.url;
  const { AccountSecureStorage } =
    await import('../../src/services/keyStore/AccountSecureStorage.ts');
  const { MultiAccountWalletService } =
    await import('../../src/services/accounts/MultiAccountWalletService.ts');
  const { NetworkService } = await import('../../src/services/network/NetworkService.ts');
  const { signTransactions } = await import('../../src/services/transactions/sign/signing.ts');

  const { address, mnemonic, secretKey } = person('alice');
  await AccountSecureStorage.storePin(PIN);
  await MultiAccountWalletService.importStandardAccount({ mnemonic });
  const suggestedParams = await NetworkService.getInstance().getSuggestedParams();
  const transactions = assignGroupID(
    Array.from({ length: GROUP }, (_, i) =>
      makePaymentTxnWithSuggestedParamsFromObject({
        sender: address,
        receiver: address,
        amount: i,
        suggestedParams,
      }),
    ),
  );
  const app = () => signTransactions(transactions, { address, pin: PIN });
  const baseline = () =>
    transactions.map((txn) => {
      nacl.sign.detached(txn.bytesToSign(), secretKey);
      return txn.toByte();
    });

  await app(); // decrypts the key
  const signingGroups = [];
  const signingBytes = [];
  for (let round = 0; round < ROUNDS; round++) {
    signingGroups.push(await time(app));
    signingBytes.push(await time(baseline));
  }
  await devnet.close();
  return [
    {
      name: 'signing a group of 16 / the signatures and encodings',
      value: median(signingGroups) / median(signingBytes),
      goal: 1.5,
    },
  ];
}

report(await signing());
