import { render, screen } from '@testing-library/react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';

import { QRScanner } from '@/screens/links/scanner/QRScanner';
import { QRAccountImportScreen } from '@/screens/onboarding/qrImport/QRAccountImportScreen';
import { InScreen } from '~/tests/support/InScreen';

jest.mock('@/components/qr/QRCamera', () => ({ QRCamera: () => null }));

const insets = { top: 4711, bottom: 0, left: 0, right: 0 };

test.each([
  ['codes', <QRScanner key="" onClose={() => {}} onSuccess={() => {}} />],
  ['accounts', <QRAccountImportScreen key="" />],
])(
  "the scanner for %s doesn't use the window's insets, as iPhones show it as a sheet",
  async (_, scanner) => {
    await render(
      <SafeAreaInsetsContext value={insets}>
        <InScreen>{scanner}</InScreen>
      </SafeAreaInsetsContext>,
    );
    expect(screen.getByLabelText('Close scanner')).toBeOnTheScreen();
    expect(JSON.stringify(screen.toJSON())).not.toContain(String(insets.top));
  },
);
