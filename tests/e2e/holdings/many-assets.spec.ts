import type { Page } from '@playwright/test';
import { createAsset, fund, giveAsset } from '../../../devnet/actions.ts';
import type { Devnet } from '../../../devnet/devnet.ts';
import { giveManyAssets } from '../../../devnet/seed/manyAssets.ts';
import { person } from '../../../devnet/people.ts';
import { waitForStoredBalance } from '../support/storeAccounts.ts';
import { expect, importWallet, test, typePin } from '../support/wallet.ts';

const collector = person('collector');
/** The id of two different assets, one on each network. */
const SHARED_ID = 77_000_001;
const UNREADABLE_ID = 77_000_002;

const row = (page: Page, start: string) =>
  page.getByRole('button', { name: new RegExp(`^${start}, `) });

function giveAssets({ world }: Devnet, many: number) {
  const { zun, algorand } = world.chains;
  for (const chain of [zun, algorand]) fund(chain, collector.address, 5_000_000n);
  for (const [chain, id, name, decimals] of [
    [zun, SHARED_ID, 'Acorn', 2],
    [algorand, SHARED_ID, 'Birch', 4],
    [algorand, UNREADABLE_ID, 'Cedar', 3],
  ] as const) {
    createAsset(chain, { id, name, unitName: name[0]!, decimals, total: 10n ** 9n });
    giveAsset(chain, id, collector.address, 50_000n);
  }
  giveManyAssets(world, algorand, collector.address, many);
}

test('after a restart the details of each asset are requested at most once, including those that failed before', async ({
  page,
  devnet,
}) => {
  giveAssets(devnet, 0);
  const faults = `${devnet.url}/control/faults`;
  const outage = { path: `/algorand/algod/v2/assets/${UNREADABLE_ID}`, kind: 'dropped' };
  await fetch(faults, { method: 'POST', body: JSON.stringify(outage) });
  await importWallet(page, collector.mnemonic);
  await expect(row(page, `Asset ${UNREADABLE_ID}, amount unknown`)).toBeVisible();
  await waitForStoredBalance(page);

  await fetch(faults, { method: 'DELETE' });
  const asked: string[] = [];
  page.on('request', (request) => asked.push(new URL(request.url()).pathname));
  await page.clock.setSystemTime(Date.now() + 60_000); // a newer balance would not be reloaded
  await page.reload();
  await typePin(page);

  for (const start of ['Cedar, 50 C', 'Acorn, 500 A', 'Birch, 5 “B”']) {
    await expect(row(page, start)).toBeVisible();
  }
  const questions = asked.filter((path) => path.includes('/v2/assets/'));
  expect(questions).toContain(outage.path);
  expect(questions).toEqual([...new Set(questions)]);
});

test('a long list is rendered completely, even without web workers', async ({ page, devnet }) => {
  giveAssets(devnet, 60);
  await page.addInitScript(() =>
    addEventListener('DOMContentLoaded', () => {
      const policy = { httpEquiv: 'Content-Security-Policy', content: "worker-src 'none'" };
      document.head.append(Object.assign(document.createElement('meta'), policy));
    }),
  );
  await importWallet(page, collector.mnemonic);
  await row(page, 'ZUN').hover();
  await page.mouse.wheel(0, 10_000);

  await expect(row(page, 'Jade 6')).toBeInViewport();
  await expect(row(page, 'Iris 6')).toBeInViewport();
  await expect(row(page, 'ZUN')).toHaveCount(0);
  expect(page.workers()).toEqual([]);
});
