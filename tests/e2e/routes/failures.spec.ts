import { resize } from '../support/textSize.ts';
import { expect } from '../support/wallet.ts';
import { goTo, test } from './tour.ts';
import { visits } from './visits.ts';

/** The error messages of routes that load data and can be opened while all requests fail. */
const failures = {
  MyProfile: 'Your Ilumo name could not be looked up', // must be first, as the name is cached once it is found
  RekeyAccount: 'The rekey status could not be checked',
  CollectionDetail: 'Failed to load your NFTs',
  // The app may have loaded these two between two outages
  ClaimableTokens: /^(Your claimable tokens could not be loaded|This list could not be updated)/,
  TransactionHistory: /^(Transactions could not be loaded|The history could not be updated)/,
  NFTMain: 'Failed to load your NFTs',
  AddFriend: 'The search could not be made',
  MessagesInbox: 'Your messaging status could not be loaded',
  Chat: 'The messaging key of bob.zun could not be loaded',
  NotificationSettings: 'Your notification preferences could not be loaded',
  AppInfoModal: 'The network is not answering properly',
} satisfies Partial<Record<keyof typeof visits, string | RegExp>>;

test.use({ isMobile: true });

test('each route reports when its requests fail, and loads after a retry', async ({
  startTour,
  devnet,
}) => {
  test.slow(); // each request is retried several times
  const control = `${devnet.url}/control/faults`;
  const fail = () =>
    fetch(control, {
      method: 'POST',
      body: JSON.stringify({ path: '*', kind: 'status', status: 500 }),
    });
  await fail();
  const visitor = await startTour('assets');
  const { page } = visitor;
  await resize(page, [320, 568, 1.3]);
  const shown = (text: string | RegExp) => page.getByText(text).filter({ visible: true }).first();

  for (const name of Object.keys(failures) as (keyof typeof failures)[]) {
    await test.step(name, async () => {
      await goTo(visitor, name);
      await expect(shown(failures[name])).toBeVisible();
      // The button must not squeeze it into a narrow column
      expect
        .soft((await shown(failures[name]).boundingBox())!.width, name)
        .toBeGreaterThanOrEqual(160);
      await fetch(control, { method: 'DELETE' });
      await page.getByRole('button', { name: /^(Try Again|Retry)$/ }).click();
      await expect(shown(visits[name][1])).toBeVisible();
      await fail();
    });
  }
});
