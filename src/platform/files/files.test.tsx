import { Directory } from 'expo-file-system';
import { Share } from 'react-native';

import { files } from './files';

jest.mock('expo-file-system', () => ({ Directory: { pickDirectoryAsync: jest.fn() } }));

test('a new file gets a free name and keeps its extension', async () => {
  const write = jest.fn();
  const createFile = jest.fn(() => ({ write }));
  const earlier = [
    { uri: 'content://tree/primary%3ADownload%2Fwallet.zunbackup', name: '' },
    { uri: 'content://cloud/4711', name: 'wallet-2.zunbackup' },
  ];
  jest
    .mocked(Directory.pickDirectoryAsync)
    .mockResolvedValue({ list: () => earlier, createFile } as never);
  write.mockRejectedValueOnce(new Error('No space left'));
  await expect(files.save('wallet.zunbackup', 'text')).rejects.toThrow('No space left');
  expect(createFile).toHaveBeenCalledWith('wallet-3.zunbackup', 'application/octet-stream');
});

test.each([
  [Share.sharedAction, true],
  [Share.dismissedAction, false],
])('a share sheet that ends with %s returns %s', async (action, isShared) => {
  jest.spyOn(Share, 'share').mockResolvedValue({ action } as never);
  expect(await files.share('file:///wallet.zunbackup', 'Save')).toBe(isShared);
});
