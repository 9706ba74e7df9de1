import { Directory } from 'expo-file-system';
import { Share } from 'react-native';

import { files } from './files';

jest.mock('expo-file-system', () => ({
  Directory: { pickDirectoryAsync: jest.fn() },
  Paths: { availableDiskSpace: 80_000_000 },
}));

test('a new file gets a free name and keeps its extension', async () => {
  const createFile = jest.fn(() => ({ write: jest.fn() }));
  const earlier = [
    { uri: 'content://tree/primary%3ADownload%2Fwallet.zunbackup', name: '' },
    { uri: 'content://cloud/4711', name: 'wallet-2.zunbackup' },
  ];
  jest
    .mocked(Directory.pickDirectoryAsync)
    .mockResolvedValue({ list: () => earlier, createFile } as never);
  await files.save('wallet.zunbackup', 'text');
  expect(createFile).toHaveBeenCalledWith('wallet-3.zunbackup', 'application/octet-stream');
});

test.each([
  ['Android', 'java.io.IOException: write failed: ENOSPC (No space left on device)'],
  [
    'an iPhone',
    'You can’t save the file “wallet.zunbackup” because the volume “Data” is out of space.',
  ],
])('on %s, no cut-off file stays in a folder that is full', async (_, message) => {
  const file = { write: jest.fn().mockRejectedValue(new Error(message)), delete: jest.fn() };
  jest
    .mocked(Directory.pickDirectoryAsync)
    .mockResolvedValue({ list: () => [], createFile: () => file } as never);
  await expect(files.save('wallet.zunbackup', 'text')).rejects.toThrow(
    'The storage of this folder is full.',
  );
  expect(file.delete).toHaveBeenCalled();
});

test.each([
  [Share.sharedAction, true],
  [Share.dismissedAction, false],
])('a share sheet that ends with %s returns %s', async (action, isShared) => {
  jest.spyOn(Share, 'share').mockResolvedValue({ action } as never);
  expect(await files.share('file:///wallet.zunbackup', 'Save')).toBe(isShared);
});
