import { type Devnet, startDevnet } from '~/devnet/devnet';
import { people } from '~/devnet/seed/inhabitants';
import { TipJar } from '~/devnet/walletconnect/TipJar';
import { createWallet, PIN } from './wallet';

let devnet: Devnet;
beforeAll(async () => void (devnet = await startDevnet()));
afterAll(() => devnet.close());

// Android closes the window after "back" on the home screen, and replaces it when the size of the text changes
test.each([
  ['after the old one was closed', 'closeWindow'],
  ['before the old one is closed', 'leave'],
] as const)(
  'a window that opens %s shows what dApps have asked for, and links',
  async (_, leave) => {
    const phone = await createWallet('android', devnet.url);
    const reopen = async (link?: string) => {
      await phone.openNewWindow(link);
      await phone.typePin(PIN);
    };
    const tipJar = new TipJar();
    await tipJar.connect(2, devnet.url);
    await phone.openLink(tipJar.link!);
    await phone.find('Connect');
    await phone[leave]();
    await reopen();
    await phone.read('Connect');
    await phone.tap('Connect');
    await phone.answer('OK');
    while (!tipJar.account) await tipJar.waitForStatusAfter(tipJar.statusVersion);

    await phone[leave]();
    const tip = tipJar.askForTip(devnet.world.chains.zun);
    await reopen();
    await phone.find('Sign');
    await phone[leave]();
    await reopen();
    await phone.read('Sign');
    await phone.tap('Sign');
    await phone.typePin(PIN);
    await tip;
    expect(tipJar.status).toMatch(/^Thank you!/);
    await tipJar.disconnect();

    const link = `algorand://${people.dave.address}?amount=1500000`;
    await phone[leave]();
    await reopen(link);
    await phone.answer('Switch');
    await phone.find('Recipient Address or Name');
    await phone.goBack();
    await phone.waitUntilGone('Recipient Address or Name');
    await phone.openLink(link);
    await phone.find('Recipient Address or Name');
  },
);
