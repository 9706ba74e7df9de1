/*
 * Lets a button open the connection modal, whose visibility is held in local state. The gesture
 * root and the provider surround both, as the bottom sheet library requires of its modals, and the
 * root's fixed height and hidden overflow bound the area.
 */
import { BottomSheetModalProvider } from '@gorhom/bottom-sheet';
import { useState } from 'react';
import { View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { LedgerConnectionModal } from '@/components/ledger/LedgerConnectionModal';
import { Section } from './Section';

/** Needs a running devnet. */
export function Ledger() {
  // Set by the button and cleared by `onClose` alone, since `onConnected` does nothing here.
  const [isVisible, setVisible] = useState(false);
  return (
    <Section title="Ledger">
      <GestureHandlerRootView style={{ height: 700, overflow: 'hidden' }}>
        <BottomSheetModalProvider>
          <View style={{ flex: 1 }}>
            <GlassButton label="Connect a Ledger" onPress={() => setVisible(true)} />
          </View>
          <LedgerConnectionModal
            visible={isVisible}
            onClose={() => setVisible(false)}
            onConnected={() => {}}
          />
        </BottomSheetModalProvider>
      </GestureHandlerRootView>
    </Section>
  );
}
