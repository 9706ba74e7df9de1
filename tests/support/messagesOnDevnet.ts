import { fund } from '../../devnet/actions';
import { type Person, person } from '../../devnet/people';
import { networkOnDevnet } from './networkOnDevnet';
import { registerMessagingKey } from './referenceMessenger';
import { PIN } from './walletOnDevnet';

/** Each test gets a new account `me` in the app and another person `friend`, both registered for messages. */
export function messagesOnDevnet() {
  const { running, injectFault } = networkOnDevnet();
  const app = {} as { me: Person; friend: Person } & Awaited<ReturnType<typeof loadApp>>;
  const chain = () => running.devnet.world.chains.zun;
  let personCount = 0;

  function newPerson(): Person {
    const somebody = person(`messenger ${personCount++}`);
    fund(chain(), somebody.address, 10_000_000n);
    registerMessagingKey(chain(), somebody);
    return somebody;
  }

  async function newAccount(): Promise<Person> {
    const owner = newPerson();
    await app.accounts.importStandardAccount({ mnemonic: owner.mnemonic });
    return owner;
  }

  /** Reloads the app's modules, so that only stored data remains. */
  async function restart(): Promise<void> {
    jest.resetModules();
    Object.assign(app, await loadApp());
  }

  beforeEach(async () => {
    if (!app.store) await restart();
    if (!(await app.keyStore.hasPin())) await app.keyStore.storePin(PIN);
    app.me = await newAccount();
    app.friend = newPerson();
  });

  return { app, chain, running, injectFault, restart, newPerson, newAccount };
}

async function loadApp() {
  (await import('@/services/reset/deleteDataWithAccounts')).deleteDataWithAccounts();
  const { useMessagesStore } = await import('@/stores/messagesStore');
  return {
    store: useMessagesStore.getState,
    generalStorage: (await import('@/platform/storage/generalStorage')).generalStorage,
    keyStore: (await import('@/services/keyStore/AccountSecureStorage')).AccountSecureStorage,
    accounts: (await import('@/services/accounts/MultiAccountWalletService'))
      .MultiAccountWalletService,
  };
}
