import type { ImportTally } from '@/services/accountImport/importScanned';
import type { ScannedAccount } from '@/services/accountImport/types';

export const counted = (count: number, kind = ''): string =>
  `${count} ${kind && `${kind} `}account${count === 1 ? '' : 's'}`;

export function importQuestion(chosen: ScannedAccount[]) {
  const upgrades = chosen.filter(({ isUpgrade }) => isUpgrade).length;
  const others = chosen.length - upgrades;
  if (upgrades === 0) {
    const message = `Import ${counted(others, 'selected')}?`;
    return { title: 'Import Accounts', message, button: 'Import' };
  }
  const title = 'Import & Upgrade Accounts';
  const watched = counted(upgrades, 'watch');
  if (others === 0) {
    const message = `Upgrade ${watched} to full account${upgrades === 1 ? '' : 's'}?`;
    return { title, message, button: 'Upgrade' };
  }
  const message = `Import ${counted(others, 'new')} and upgrade ${watched}?`;
  return { title, message, button: 'Import' };
}

export function importReport({ imported, failures }: ImportTally): string {
  const success = `Successfully imported ${counted(imported)}`;
  if (failures.length === 0) return success;
  const sum =
    imported > 0
      ? `${success}\n\n${counted(failures.length)} failed to import`
      : 'Failed to import any accounts. Please check the error details and try again.';
  const details = failures.map(({ account, error }) => `\n•\u00A0${account}: ${error}`);
  return `${sum}\n\nErrors:${details.join('')}`;
}
