import { Fragment } from 'react';
import { StyleSheet, View } from 'react-native';

import { PageNotice } from '@/components/ui/content/PageNotice';
import { Icon } from '@/components/ui/Icon';
import { PageSheet } from '@/components/ui/overlays/PageSheet';
import { DetailRow } from '@/components/ui/rows/DetailRow';
import { tokenText } from '@/screens/swap/swapTexts';
import type { NetworkId } from '@/services/network/networks';
import type { SwapRoute, SwapToken } from '@/services/swap/types';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { RouteStepCard } from './RouteStepCard';
import { routeSteps } from './routeSteps';

interface RouteDetailModalProps {
  visible: boolean;
  route: SwapRoute;
  networkId: NetworkId;
  inputToken: SwapToken;
  outputToken: SwapToken;
  /** Base units. */
  estimatedOutput: string;
  minimumOutput: string;
  onClose: () => void;
}

/** Lists the pools that a swap goes through. */
export function RouteDetailModal(props: RouteDetailModalProps) {
  const { route, networkId, inputToken, outputToken } = props;
  const styles = useThemedStyles(createStyles);
  const { textSecondary } = useThemeColors();
  const steps = routeSteps(route, inputToken, outputToken);
  return (
    <PageSheet isVisible={props.visible} onClose={props.onClose} title="Route Details">
      {steps.length === 0 ? (
        <PageNotice
          icon="git-branch-outline"
          title="No route steps found"
          text={`Route: ${JSON.stringify(route, null, 2)}`}
        />
      ) : (
        <>
          <View style={styles.rows}>
            <DetailRow label="Total Pools" value={steps.length} />
            <DetailRow
              label="Route Type"
              value={route.type === 'direct' ? 'Direct' : 'Multi-hop'}
            />
            {route.hops && <DetailRow label="Hops" value={route.hops.length} />}
          </View>
          <View style={styles.rows}>
            {steps.map((step, i) => (
              <Fragment key={`${step.hopIndex} ${step.poolIndex}`}>
                {i > 0 && (
                  <View style={styles.chevron}>
                    <Icon name="chevron-down" size={20} color={textSecondary} />
                  </View>
                )}
                <RouteStepCard step={step} position={i + 1} networkId={networkId} />
              </Fragment>
            ))}
          </View>
          <View style={styles.rows}>
            <DetailRow
              label="Estimated output"
              variant="strong"
              value={tokenText(props.estimatedOutput, outputToken)}
            />
            <DetailRow
              label="Minimum received"
              value={tokenText(props.minimumOutput, outputToken)}
            />
          </View>
        </>
      )}
    </PageSheet>
  );
}

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({ rows: { gap: spacing.sm }, chevron: { alignSelf: 'center' } });
