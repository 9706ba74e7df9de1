import { StyleSheet, Text, View } from 'react-native';
import { NFTService } from '@/services/nft/NFTService';
import type { NFTToken } from '@/services/nft/types';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { FormBlock } from '@/components/form/FormBlock';
import { Quotation } from '@/components/ui/content/Quotation';
import { RemotePicture } from '@/components/ui/RemotePicture';

export function NftBlock({ nft }: { nft: NFTToken }) {
  const styles = useThemedStyles(createStyles);
  const { imageUrl, tokenId, contractId, metadata } = nft;
  return (
    <FormBlock title="NFT Token">
      <View style={styles.row}>
        {imageUrl && <RemotePicture source={imageUrl} style={styles.picture} contentFit="cover" />}
        <View style={styles.texts}>
          <Text numberOfLines={2} style={styles.name}>
            {NFTService.getDisplayName(nft)}
          </Text>
          <Text numberOfLines={1} style={styles.id}>
            Token ID: {tokenId}
          </Text>
          <Text style={styles.id}>Contract: {contractId}</Text>
        </View>
      </View>
      {metadata?.description && (
        <Quotation numberOfLines={3} style={styles.description}>
          {metadata.description}
        </Quotation>
      )}
    </FormBlock>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
    picture: { width: 88, height: 88, borderRadius: borderRadius.md },
    texts: { flex: 1 },
    name: { ...typography.body, fontWeight: '600', color: colors.text },
    id: { ...typography.bodySmall, color: colors.textSecondary },
    description: { ...typography.bodySmall, color: colors.textSecondary },
  });
