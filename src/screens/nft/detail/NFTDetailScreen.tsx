/*
 * Shows a single NFT, taken from the route's parameters, as a picture, a card with name and
 * description, and the cards of TokenInformation and Properties. The header holds the actions:
 * using the picture as the theme, sending and sharing. One check of the image governs both the
 * picture and the theme action, so an NFT without a valid image shows the missing text and offers
 * no theme. Scrolling is reported to the auth store as user activity.
 */
import {
  type NavigationProp,
  type RouteProp,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { ScrollView, StyleSheet, Text, View } from 'react-native';

import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Screen } from '@/components/ui/layout/Screen';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { share } from '@/platform/sharing/share';
import { NFTService } from '@/services/nft/NFTService';
import type { NFTToken } from '@/services/nft/types';
import { useAuth } from '@/stores/auth/AuthProvider';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import type { RouteParamList } from '@/navigation/routes';
import { HeaderAction } from './HeaderAction';
import { LongText } from './LongText';
import { NFTPicture } from '@/components/nft/NFTPicture';
import { Properties } from './Properties';
import { TokenInformation } from './TokenInformation';
import { gap } from '@/components/nft/useGridSize';
import { useNftTheme } from '@/components/nft/useNftTheme';
import { useAppWidth } from '@/platform/views/AppFrame';

/** The details of an NFT, and actions for it. */
export function NFTDetailScreen() {
  // The whole token travels in the parameters, so nothing is fetched here before the first render.
  const { nft } = useRoute<RouteProp<RouteParamList, 'NFTDetail'>>().params;
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const styles = useThemedStyles(createStyles);
  const { updateActivity } = useAuth();
  // The picture is sized from this width less one gap on each side, matching the padding of the
  // content. With a width of 400 and a gap of 20, for example, it would be 360.
  const width = useAppWidth();
  const endSpace = useBottomPadding();
  // This comes from the NFT theme hook and is not the Theme that the styles are made from. Its
  // processingKey is set while a pick is being worked on, which keeps the button busy.
  const theme = useNftTheme();
  const hasPicture = NFTService.hasValidImage(nft);
  // Trimming turns a description of nothing but spaces into an empty string, which is then skipped
  // like a missing one.
  const description = nft.metadata.description?.trim();

  return (
    <Screen>
      <UniversalHeader
        title="NFT Details"
        showBackButton
        showAccountSelector={false}
        onBackPress={() => navigation.goBack()}
        rightAction={
          <View style={styles.actions}>
            {hasPicture && (
              <HeaderAction
                icon="color-palette-outline"
                label="Use as theme"
                isBusy={theme.processingKey !== undefined}
                onPress={() => theme.pick(nft)}
              />
            )}
            <HeaderAction
              icon="paper-plane-outline"
              label="Send"
              onPress={() =>
                navigation.navigate('Send', { nftToken: nft, networkId: nft.networkId })
              }
            />
            <HeaderAction icon="share-outline" label="Share" onPress={() => shareNft(nft)} />
          </View>
        }
      />
      <ScrollView
        onScrollBeginDrag={updateActivity}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[styles.content, { paddingBottom: endSpace }]}
      >
        <NFTPicture
          url={hasPicture ? nft.imageUrl : undefined}
          size={width - 2 * gap}
          label={NFTService.getDisplayName(nft)}
          missingText="No Image Available"
        />
        <GlassCard>
          <Text
            accessibilityRole="header"
            numberOfLines={4}
            maxFontSizeMultiplier={MAX_LABEL_SCALE}
            style={styles.name}
          >
            {NFTService.getDisplayName(nft)}
          </Text>
          {description ? <LongText text={description} /> : null}
        </GlassCard>
        <TokenInformation nft={nft} />
        <Properties nft={nft} />
      </ScrollView>
    </Screen>
  );
}

/**
 * The contract identifier follows the display name in brackets, so that two NFTs with the same
 * name can be told apart in the message.
 */
async function shareNft(nft: NFTToken): Promise<void> {
  const name = `${NFTService.getDisplayName(nft)} (${NFTService.getContractIdentifier(nft)})`;
  try {
    await share('My NFT', `Check out my NFT: ${name}`);
  } catch (error) {
    // A rejected share ends here in the log. The button's handler doesn't wait for the promise, so
    // nothing further up would catch it.
    console.error('Failed to share NFT:', error);
  }
}

/**
 * The screen's paddingBottom takes precedence over the general padding here, so the gap applies to
 * the other three sides only.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    actions: { flexDirection: 'row' },
    content: { gap: spacing.md, padding: gap },
    name: { ...typography.heading2, color: colors.text },
  });
