import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon } from '@/components/ui/Icon';
import { clipboard } from '@/platform/adapters';
import { showDialog } from '@/platform/dialogs/dialogs';
import type { NFTToken } from '@/services/nft/types';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

/** What tells an NFT from all others, and where it came from. */
export function TokenInformation({ nft }: { nft: NFTToken }) {
  const styles = useThemedStyles(createStyles);
  const { contractId, tokenId, mintRound, owner, metadataURI } = nft;
  return (
    <GlassCard>
      <Text accessibilityRole="header" style={styles.title}>
        Token Information
      </Text>
      <CopyRow label="Contract ID:" value={String(contractId)} name="contract ID" />
      <CopyRow label="Token ID:" value={tokenId} name="token ID" />
      {mintRound !== undefined && (
        <Row label="Mint Round:">
          <Text style={styles.value}>Round {mintRound.toLocaleString()}</Text>
        </Row>
      )}
      <Row label="Owner:">
        <Text numberOfLines={1} style={[styles.value, styles.code]}>
          {owner}
        </Text>
      </Row>
      {metadataURI ? (
        <Row label="Metadata URI:">
          <Text numberOfLines={2} style={[styles.value, styles.code]}>
            {metadataURI}
          </Text>
        </Row>
      ) : null}
    </GlassCard>
  );
}

function Row({ label, children }: { label: string; children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.row}>
      <Text style={styles.label}>{label}</Text>
      {children}
    </View>
  );
}

function CopyRow({ label, value, name }: { label: string; value: string; name: string }) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`Copy ${name}, ${value}`}
      onPress={() => copyId(name, value)}
      style={({ pressed }) => pressed && styles.pressed}
    >
      <Row label={label}>
        <Text numberOfLines={2} style={[styles.value, styles.link]}>
          {value}
        </Text>
        <Icon name="copy-outline" size={16} color={primary} />
      </Row>
    </Pressable>
  );
}

async function copyId(name: string, value: string): Promise<void> {
  try {
    await clipboard.setString(value);
  } catch (error) {
    console.error(`Failed to copy ${name}:`, error);
    showDialog('Error', `Failed to copy ${name}`);
    return;
  }
  const Name = name.charAt(0).toUpperCase() + name.slice(1);
  showDialog('Copied!', `${Name} copied to clipboard`);
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    title: { ...typography.body, marginBottom: spacing.xs, fontWeight: '600', color: colors.text },
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: 40 },
    pressed: { opacity: 0.6 },
    label: { ...typography.bodySmall, flexShrink: 0, color: colors.textSecondary },
    value: {
      ...typography.bodySmall,
      flex: 1,
      minWidth: 0,
      textAlign: 'right',
      color: colors.text,
    },
    link: { fontWeight: '600', color: colors.primary },
    code: { fontFamily: monospace },
  });
