/*
 * Tests the import reducer as a plain function, without rendering anything. `reduce` plays a
 * series of actions from the initial state, and the tests look at the state that results. They
 * cover the selection, the previewed account, whether a scan has found something out, and the
 * limits of the range.
 */
import type { DetectedLedgerAccount } from '@/services/model/types';
import {
  type ImportAction,
  type ImportState,
  importReducer,
  initialImportState,
  listAccounts,
} from './importReducer';

const account = (derivationIndex: number, existsInWallet = false): DetectedLedgerAccount => ({
  derivationIndex,
  derivationPath: `m/44'/283'/${derivationIndex}'/0/0`,
  address: `address ${derivationIndex}`,
  publicKey: '',
  existsInWallet,
});
const reduce = (...actions: ImportAction[]): ImportState =>
  actions.reduce(importReducer, initialImportState);

test('a new list selects the first account that is not in the wallet', () => {
  const { selectedIndexes, previewAccount } = reduce(listAccounts([account(5, true), account(6)]));
  expect([...selectedIndexes]).toEqual([6]);
  expect(previewAccount).toEqual(account(6));
  // With nothing left to import, no account is selected, but the first one is still previewed.
  const complete = reduce(listAccounts([account(5, true), account(6, true)]));
  expect(complete.selectedIndexes.size).toBe(0);
  expect(complete.previewAccount).toEqual(account(5, true));
});

test('toggling an account selects or deselects it, and always shows its details', () => {
  const list = listAccounts([account(0), account(1)]);
  // Index 0 is already selected by the new list, so toggling 1 gives both.
  const chosen = reduce(list, { type: 'toggleIndex', account: account(1) });
  expect([...chosen.selectedIndexes]).toEqual([0, 1]);
  const unchosen = importReducer(chosen, { type: 'toggleIndex', account: account(0) });
  expect([...unchosen.selectedIndexes]).toEqual([1]);
  expect(unchosen.previewAccount).toEqual(account(0));
  // The earlier state must be unchanged: the reducer has to copy the set, because React compares
  // by reference and could miss a change made in place.
  expect([...chosen.selectedIndexes]).toEqual([0, 1]);
});

test('a scan that fails has found nothing out, also after an earlier one', () => {
  const scan = (value: boolean): ImportAction => ({ type: 'setScanning', value });
  // The end of a scan doesn't set `hasScanned`; the arrival of a list does, even an empty one.
  expect(reduce(scan(true), scan(false)).hasScanned).toBe(false);
  const emptied = reduce(scan(true), listAccounts([]), scan(false));
  expect(emptied.hasScanned).toBe(true);
  // Starts from a state where `hasScanned` is true, so a second scan without a list must set it
  // back.
  expect([scan(true), scan(false)].reduce(importReducer, emptied).hasScanned).toBe(false);
});

test('the range starts at 0 or later and has at least one index', () => {
  // Values outside the range are moved to its limit and not ignored: -5 becomes 0, and a count of
  // 0 becomes 1.
  const state = reduce({ type: 'setStartIndex', value: -5 }, { type: 'setCount', value: 0 });
  expect(state).toMatchObject({ startIndex: 0, count: 1 });
});
