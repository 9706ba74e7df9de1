import { BottomSheetModalProvider } from '@gorhom/bottom-sheet';
import { useState } from 'react';
import { View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { AccountAvatar } from '@/components/accounts/avatar/AccountAvatar';
import { AccountListModal } from '@/components/accounts/list/AccountListModal';
import { AccountSelector } from '@/components/accounts/AccountSelector';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import type { AccountRecord } from '@/services/model/types';
import { newAccountState } from '@/stores/wallet/accountState';
import { useWalletStore } from '@/stores/walletStore';
import { encodeAddress } from '@/utils/codecs/address';
import { Row, Section } from './Section';

const address = (seed: number) =>
  encodeAddress(
    Uint8Array.from({ length: 32 }, (_, i) => (seed * 97 + i * 31 + ((seed * i) % 7)) & 255),
  );

const common = (seed: number, label?: string) => ({
  id: `account ${seed}`,
  address: address(seed),
  publicKey: '',
  label,
  color: '#4ECDC4',
  isHidden: false,
  createdAt: '',
  lastUsed: '',
});
const rekeyed = { type: 'rekeyed', originalOwner: false, authAddress: address(99) } as const;

const accounts: AccountRecord[] = [
  { ...common(1, 'Everyday'), type: 'standard', mnemonic: '', hasBackup: true },
  {
    ...common(2, 'Savings for the house by the lake, and some for the boat'),
    type: 'standard',
    mnemonic: '',
    hasBackup: true,
  },
  { ...common(3, 'A friend whose name is long as well'), type: 'watch', source: 'manual_import' },
  { ...common(4), ...rekeyed, canSign: true },
  { ...common(5, 'Old treasury'), ...rekeyed, canSign: false },
  {
    ...common(6, 'Ledger'),
    type: 'ledger',
    deviceId: '',
    derivationIndex: 0,
    derivationPath: '',
  },
  {
    ...common(7, 'Vault'),
    type: 'remote_signer',
    signerDeviceId: '',
    signerDeviceName: '',
    pairedAt: '',
  },
  ...Array.from({ length: 43 }, (_, i): AccountRecord => ({
    ...common(i + 8, `Account ${i + 8}`),
    type: 'watch',
    source: 'manual_import',
  })),
];

const amounts = [1_234_567_890_123n, 0n, 5_000_000n, 12n, undefined, 987_654_321n];

useWalletStore.setState({
  wallet: { accounts, activeAccountId: accounts[0]!.id } as never,
  accountStates: Object.fromEntries(
    accounts.map(({ id, address }, i) => {
      const amount = amounts[i % amounts.length];
      const rekeyInfo = { isRekeyed: false };
      return [
        id,
        amount === undefined
          ? { ...newAccountState, lastError: 'No network' }
          : {
              ...newAccountState,
              balance: { address, amount, minBalance: 0n, assets: [], rekeyInfo },
            },
      ];
    }),
  ),
  refreshAllBalances: async () => {},
  setActiveAccount: async (activeAccountId) =>
    useWalletStore.setState(({ wallet }) => ({ wallet: wallet && { ...wallet, activeAccountId } })),
});

/** A wallet with fifty accounts of all kinds. */
export function Accounts() {
  const [isVisible, setVisible] = useState(true);
  return (
    <Section title="Accounts">
      <Row>
        {[24, 32, 40, 64, 80].map((size) => (
          <AccountAvatar key={size} address={accounts[0]!.address} size={size} />
        ))}
      </Row>
      <Row>
        <AccountAvatar address={accounts[1]!.address} size={48} showActiveIndicator />
        <AccountAvatar address={accounts[3]!.address} account={accounts[3]} size={48} />
        <AccountAvatar address={accounts[4]!.address} account={accounts[4]} size={48} />
        <AccountAvatar size={48} />
        <AccountAvatar address={accounts[5]!.address} size={48} fallbackToGenerated={false} />
      </Row>
      <Row>
        <AccountSelector compact onPress={() => setVisible(true)} />
        <AccountSelector showBalance onPress={() => setVisible(true)} />
      </Row>
      <GestureHandlerRootView style={{ height: 700, overflow: 'hidden' }}>
        <BottomSheetModalProvider>
          <View style={{ flex: 1 }}>
            <GlassButton label="Choose an account" onPress={() => setVisible(true)} />
          </View>
          <AccountListModal
            isVisible={isVisible}
            onClose={() => setVisible(false)}
            onEditAccount={() => {}}
          />
        </BottomSheetModalProvider>
      </GestureHandlerRootView>
    </Section>
  );
}
