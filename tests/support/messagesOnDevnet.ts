import { fund } from '../../devnet/actions';
import { type Person, person } from '../../devnet/people';
import { networkOnDevnet } from './networkOnDevnet';
import { register } from './otherMessenger';
import { PIN } from './walletOnDevnet';

/** Gives each test an app of its own, whose account `me` and the outsider `friend` have both registered. */
export function messagesOnDevnet() {
  const { running, injectFault } = networkOnDevnet();
  const now = {} as { me: Person; friend: Person } & Awaited<ReturnType<typeof loadApp>>;
  const chain = () => running.devnet.world.chains.zun;
  let people = 0;

  function newPerson(): Person {
    const somebody = person(`messenger ${people++}`);
    fund(chain(), somebody.address, 10_000_000n);
    register(chain(), somebody);
    return somebody;
  }

  async function newAccount(): Promise<Person> {
    const owner = newPerson();
    await now.accounts.importStandardAccount({ mnemonic: owner.mnemonic });
    return owner;
  }

  /** Forgets all that is not stored. */
  async function restart(): Promise<void> {
    jest.resetModules();
    Object.assign(now, await loadApp());
  }

  beforeEach(async () => {
    if (!now.store) await restart();
    if (!(await now.keyStore.hasPin())) await now.keyStore.storePin(PIN);
    now.me = await newAccount();
    now.friend = newPerson();
  });

  return { now, chain, running, injectFault, restart, newPerson, newAccount };
}

async function loadApp() {
  (await import('@/services/reset/accountTraces')).watchDeletions();
  const { useMessagesStore } = await import('@/stores/messagesStore');
  return {
    store: useMessagesStore.getState,
    appStorage: (await import('@/platform/storage/appStorage')).appStorage,
    keyStore: (await import('@/services/keyStore/AccountSecureStorage')).AccountSecureStorage,
    accounts: (await import('@/services/accounts/MultiAccountWalletService'))
      .MultiAccountWalletService,
  };
}
