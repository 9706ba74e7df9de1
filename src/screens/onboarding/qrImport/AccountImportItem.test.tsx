import { render, screen } from '@testing-library/react-native';

import { person } from '~/devnet/people';
import { processAccountData } from '@/services/accountImport/scannedAccounts';
import { ThemeProvider } from '@/theme/ThemeProvider';
import { AccountImportItem } from './AccountImportItem';

const { address } = person('dave');

test.each([
  [address, `${address.slice(0, 6)}...${address.slice(-4)}`],
  ['Send 5 ZUN', 'Invalid Address'],
  [undefined, 'Invalid Address'],
])(
  'a scanned account with a damaged key and the address "%s" is shown as %s',
  async (of, shown) => {
    const account = processAccountData({ address: of, privateKey: 'damaged' });
    await render(
      <ThemeProvider>
        <AccountImportItem
          account={account}
          isSelected={false}
          onToggleSelection={jest.fn()}
          onNameChange={jest.fn()}
        />
      </ThemeProvider>,
    );
    expect(screen.getByText(shown)).toBeOnTheScreen();
    expect(screen.getByText('Invalid private key')).toBeOnTheScreen();
  },
);
