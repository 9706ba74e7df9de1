/*
 * Presses each copy box in the two previews of the Ledger import and checks that the right address
 * is copied and no alert appears, whether the clipboard works or fails.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { Alert } from 'react-native';

import { person } from '~/devnet/people';
import { clipboard } from '@/platform/adapters';
import { AuthAccountPreview } from '@/screens/onboarding/rekeyed/AuthAccountPreview';
import { ThemeProvider } from '@/theme/ThemeProvider';
import { LedgerAccountPreview } from './LedgerAccountPreview';

/**
 * Two different addresses, so that the recorded calls tell which box was pressed.
 */
const [ledger, found] = [person('alice').address, person('bob').address];

test('during the Ledger import, addresses are copied without a dialog, even if that fails', async () => {
  const alert = jest.spyOn(Alert, 'alert').mockReturnValue();
  const copying = jest.spyOn(clipboard, 'setString').mockRejectedValue(new Error('Busy'));
  // Goes before the rejection set above, but for one call: the first copy succeeds, the second and
  // third fail.
  copying.mockResolvedValueOnce();
  await render(
    <ThemeProvider>
      <LedgerAccountPreview
        account={{
          derivationIndex: 0,
          derivationPath: '',
          address: ledger,
          publicKey: '',
          existsInWallet: true,
        }}
        device={null}
        onVerifyAddress={jest.fn()}
        isVerifying={false}
        accountLabel=""
        onAccountLabelChange={jest.fn()}
      />
      <AuthAccountPreview
        account={{
          address: found,
          authAddress: ledger,
          networkId: 'algorand-mainnet',
          networkName: 'Algorand',
          balance: 0n,
          minBalance: 0n,
          assetCount: 0,
          existsInWallet: false,
          otherKeyNetworks: [],
        }}
      />
    </ThemeProvider>,
  );
  for (const box of screen.getAllByHintText('Tap to copy')) await fireEvent.press(box);
  // The first call comes from the Ledger preview. The other two come from the rekeyed account,
  // which shows its own address and then the one it is rekeyed to.
  expect(copying.mock.calls).toEqual([[ledger], [found], [ledger]]);
  // An alert about a failure could come only after the rejection, so the copies must settle before
  // the check below means anything.
  await Promise.allSettled(copying.mock.results.map(({ value }) => value));
  expect(alert).not.toHaveBeenCalled();
});
