import { Pressable, StyleSheet, Text, View } from 'react-native';

import { tokenIdText } from '@/components/history/describeTransaction';
import { RoundButton } from '@/components/ui/buttons/RoundButton';
import { Icon } from '@/components/ui/Icon';
import { SwipeToHide } from '@/components/ui/rows/SwipeToHide';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { allowanceText, amountText, ownerText } from '@/screens/claims/claimTexts';
import { TokenLine } from '@/screens/claims/TokenLine';
import type { ClaimableItem } from '@/services/claims/claimableItem';
import { useClaimableStore, useIsApprovalHidden } from '@/stores/claimableStore';
import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

const CHEVRON_WIDTH = 24;
/** The width of the chevron and the hide button. */
const CONTROLS_WIDTH = CHEVRON_WIDTH + 44;

/** An allowance in the list. It can be hidden by swiping or, for accessibility, with a button. */
export function ClaimableTokenItem({ item, onPress }: { item: ClaimableItem; onPress(): void }) {
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  const isHidden = useIsApprovalHidden(item.id);
  const { isClaimable } = item;
  const status = item.isWaiting ? 'Being Claimed' : 'Insufficient';
  const subject = allowanceText(item);
  const amount = amountText(item);
  const toggle = () => {
    const { hideApproval, unhideApproval } = useClaimableStore.getState();
    void (isHidden ? unhideApproval : hideApproval)(item.id);
  };

  return (
    <SwipeToHide isHidden={isHidden} onToggle={toggle}>
      {(isSwipedOpen) => (
        <GlassCard variant={isHidden ? 'light' : 'medium'} padding="none">
          <View style={styles.row}>
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={`${subject}, ${amount} ${item.tokenSymbol}${isClaimable ? '' : `, ${status.toLowerCase()}`}${item.tokenVerified ? ', verified' : ''}`}
              accessibilityHint={tokenIdText(item.contractId, true)}
              disabled={!isClaimable || isSwipedOpen}
              onPress={onPress}
              style={({ pressed }) => [styles.button, pressed && styles.pressed]}
            >
              <View style={styles.token}>
                <TokenLine
                  item={item}
                  subtitle={`From: ${ownerText(item)}`}
                  amount={amount}
                  badge={
                    !isClaimable && (
                      <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.badge}>
                        {status}
                      </Text>
                    )
                  }
                  isHidden={isHidden}
                  reservedWidth={CONTROLS_WIDTH}
                />
              </View>
              <View style={styles.chevron}>
                {isClaimable && !isHidden && (
                  <Icon name="chevron-forward" size={16} color={textMuted} />
                )}
              </View>
            </Pressable>
            <View style={styles.hide}>
              <RoundButton label={`${isHidden ? 'Unhide' : 'Hide'} ${subject}`} onPress={toggle}>
                <Icon
                  name={isHidden ? 'eye-outline' : 'eye-off-outline'}
                  size={18}
                  color={textMuted}
                />
              </RoundButton>
            </View>
          </View>
        </GlassCard>
      )}
    </SwipeToHide>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center' },
    button: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      paddingLeft: spacing.sm + spacing.xs,
      paddingVertical: spacing.sm + spacing.xs,
    },
    pressed: { opacity: 0.6 },
    token: { flex: 1 },
    chevron: { width: CHEVRON_WIDTH, alignItems: 'center' },
    hide: { borderLeftWidth: StyleSheet.hairlineWidth, borderLeftColor: colors.border },
    badge: {
      ...typography.caption,
      marginTop: spacing.xs,
      paddingHorizontal: spacing.sm,
      borderRadius: borderRadius.sm,
      overflow: 'hidden',
      color: colors.text,
      backgroundColor: withAlpha(colors.warning, 0.25),
    },
  });
