import type { ImportResult } from '@/services/accountImport/importScanned';
import type { ScannedAccount } from '@/services/accountImport/types';

export const formatAccountCount = (count: number, kind = ''): string =>
  `${count} ${kind && `${kind} `}account${count === 1 ? '' : 's'}`;

export function confirmationTexts(chosen: ScannedAccount[]) {
  const upgrades = chosen.filter(({ isUpgrade }) => isUpgrade).length;
  const others = chosen.length - upgrades;
  if (upgrades === 0) {
    const message = `Import ${formatAccountCount(others, 'selected')}?`;
    return { title: 'Import Accounts', message, button: 'Import' };
  }
  const title = 'Import & Upgrade Accounts';
  const watchAccounts = formatAccountCount(upgrades, 'watch');
  if (others === 0) {
    const message = `Upgrade ${watchAccounts} to full account${upgrades === 1 ? '' : 's'}?`;
    return { title, message, button: 'Upgrade' };
  }
  const message = `Import ${formatAccountCount(others, 'new')} and upgrade ${watchAccounts}?`;
  return { title, message, button: 'Import' };
}

export function importReport({ imported, failures }: ImportResult): string {
  const success = `Successfully imported ${formatAccountCount(imported)}`;
  if (failures.length === 0) return success;
  const summary =
    imported > 0
      ? `${success}\n\n${formatAccountCount(failures.length)} failed to import`
      : 'Failed to import any accounts. Please check the error details and try again.';
  const details = failures.map(({ account, error }) => `\n•\u00A0${account}: ${error}`);
  return `${summary}\n\nErrors:${details.join('')}`;
}
