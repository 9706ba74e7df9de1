import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { showDialog } from '@/platform/dialogs/dialogs';
import { type SignerConfig, useRemoteSignerStore } from '@/stores/remoteSignerStore';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { unlessStorageFull } from '@/utils/errors/StorageFull';

/** The name and id under which wallets know this phone. Only the name can be changed. */
export function SignerDevice({ config }: { config: SignerConfig }) {
  const styles = useThemedStyles(createStyles);
  const [newName, setNewName] = useState<string>();
  if (newName === undefined) {
    return (
      <GlassCard>
        <View style={styles.row}>
          <View style={styles.fill}>
            <Text style={styles.label}>Device Name</Text>
            <Text style={styles.name}>{config.deviceName}</Text>
          </View>
          <GlassButton
            variant="ghost"
            size="sm"
            icon="pencil"
            accessibilityLabel="Rename device"
            onPress={() => setNewName(config.deviceName)}
          />
        </View>
        <Text style={styles.label}>Device ID</Text>
        <Text selectable style={styles.id}>
          {config.deviceId}
        </Text>
      </GlassCard>
    );
  }

  const save = async () => {
    const name = newName.trim();
    if (!name) {
      showDialog('Error', 'Please enter a device name');
      return;
    }
    try {
      await useRemoteSignerStore.getState().updateSignerDeviceName(name);
      setNewName(undefined);
      showDialog('Success', 'Device name updated');
    } catch (error) {
      showDialog('Error', unlessStorageFull(error, 'Failed to update device name'));
    }
  };
  return (
    <GlassCard>
      <GlassInput
        accessibilityLabel="Device Name"
        placeholder="Enter device name"
        autoFocus
        value={newName}
        onChangeText={setNewName}
        onSubmitEditing={save}
      />
      <View style={styles.buttons}>
        <ButtonRow>
          <GlassButton
            variant="secondary"
            label="Cancel"
            onPress={() => setNewName(undefined)}
            fullWidth
          />
          <GlassButton label="Save" onPress={save} fullWidth />
        </ButtonRow>
      </View>
    </GlassCard>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
    fill: { flex: 1 },
    buttons: { marginTop: spacing.md },
    label: { ...typography.caption, color: colors.textSecondary },
    name: { ...typography.body, fontWeight: '600', color: colors.text },
    id: { ...typography.bodySmall, fontFamily: monospace, color: colors.text },
  });
