import { Paths } from 'expo-file-system';

import { StorageFull } from '@/utils/errors/StorageFull';

const mockWrite = jest.fn();
jest.mock('expo-sqlite/kv-store', () => ({
  SQLiteStorage: function () {
    return { setItem: mockWrite, multiSet: mockWrite, multiRemove: mockWrite };
  },
}));
jest.mock('expo-secure-store', () => ({ setItemAsync: mockWrite, deleteItemAsync: mockWrite }));
jest.mock('expo-file-system', () => ({ Paths: { availableDiskSpace: 0 } }));

const { openEngine } = jest.requireActual<typeof import('./storeEngine')>('./storeEngine');
const { secureStore } = jest.requireActual<typeof import('./secureStore')>('./secureStore');
const engine = openEngine('app');

const full = "Call to function 'NativeStatement.runAsync' has been rejected.\n→ Caused by: ";
const writes = {
  'one value': () => engine.multiSet([['a', '1']]),
  'several values': () =>
    engine.multiSet([
      ['a', '1'],
      ['b', '2'],
    ]),
  'a removal': () => engine.multiRemove(['a']),
  'a secret': () => secureStore.setItem('a', '1'),
  'the removal of a secret': () => secureStore.deleteItem('a'),
};

test.each([
  ['one value', `${full}Error code 13: database or disk is full`, 80_000_000],
  ['several values', `${full}Error code 13: database or disk is full`, 80_000_000],
  ['a removal', `${full}Error code 10: disk I/O error`, 0],
  ['a secret', 'Caused by: Could not write the value to SecureStore', 4096],
  ['the removal of a secret', 'No keychain is available.', 0],
] as const)('%s that does not fit says so: %s', async (kind, message, availableDiskSpace) => {
  Object.assign(Paths, { availableDiskSpace });
  mockWrite.mockRejectedValueOnce(new Error(message));
  await expect(writes[kind]()).rejects.toThrow(StorageFull);
});

test.each([
  ['much space is free', 80_000_000],
  ['an iPhone does not say how much space is free', null],
])('other failures are passed on if %s', async (_, availableDiskSpace) => {
  Object.assign(Paths, { availableDiskSpace });
  const failure = new Error(`${full}Error code 5: database is locked`);
  mockWrite.mockRejectedValueOnce(failure);
  await expect(writes['one value']()).rejects.toBe(failure);
});
