import { type RouteProp, useRoute } from '@react-navigation/native';
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet } from 'react-native';

import { AccountHeader } from '@/components/shell/AccountHeader';
import { Form } from '@/components/shell/Form';
import { useCloseScreen } from '@/components/shell/useCloseScreen';
import { GroupBlockedNotice } from '@/components/signing/group/GroupBlockedNotice';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { Screen } from '@/components/ui/layout/Screen';
import type { RouteParamList, SwapRouteParams } from '@/navigation/routes';
import type { AccountRecord } from '@/services/model/types';
import { useIsSwapEnabled } from '@/stores/experimentalStore';
import { useActiveAccount } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { useSwap } from './form/useSwap';
import { NetworkSelector } from './NetworkSelector';
import { ProviderLink } from './ProviderLink';
import { RouteDetailModal } from './quote/RouteDetailModal';
import { SlippageSettingsModal } from './quote/SlippageSettingsModal';
import { SwapQuoteDisplay } from './quote/SwapQuoteDisplay';
import { SwapSides } from './SwapSides';
import { TokenSelector } from './tokens/TokenSelector';

/** Swaps tokens of an account, at first of the active one. The network is selected on this screen, whatever network is active. */
export function SwapScreen() {
  const { params = {} } = useRoute<RouteProp<RouteParamList, 'Swap'>>();
  const close = useEffectEvent(useCloseScreen());
  const active = useActiveAccount();
  const isEnabled = useIsSwapEnabled();

  useEffect(() => {
    if (!isEnabled) close();
  }, [isEnabled]);

  return (
    <Screen>
      {active && isEnabled && <SwapForm params={params} active={active} />}
      {!active && (
        <>
          <AccountHeader title="Swap" showAccountSelector={false} />
          <PageNotice icon="wallet-outline" text="No account selected" />
        </>
      )}
    </Screen>
  );
}

type SheetName = 'input' | 'output' | 'slippage' | 'route';

function SwapForm({ params, active }: { params: SwapRouteParams; active: AccountRecord }) {
  const styles = useThemedStyles(createStyles);
  const swap = useSwap(params, active);
  const { account, networkId, input, output, quote, slippage, submission } = swap;
  const [shown, setShown] = useState<SheetName>();
  const sheet = (name: SheetName) => ({
    visible: shown === name,
    onClose: () => setShown((last) => (last === name ? undefined : last)),
  });

  let hint: string | undefined;
  if (!swap.areTokensLoaded) hint = 'Loading tokens...';
  else if (!input) hint = 'Select the token to pay with';
  else if (!output) hint = 'Select the token to receive';
  else if (swap.amount === 0n && /[1-9]/.test(swap.text)) hint = 'The amount is too small';
  else if (swap.amount === 0n && swap.hasNothingToSpare)
    hint = `The account has to keep its ${input.symbol} for fees and its minimum balance`;

  return (
    <>
      <AccountHeader
        title="Swap Tokens"
        isFixed={swap.isBusy}
        account={account}
        onAccountSelect={swap.setAccountId}
      />
      <Form
        contentContainerStyle={styles.content}
        button={
          <GlassButton
            size="lg"
            fullWidth
            label="Review Swap"
            loading={swap.isBusy && !submission.unclearOutcome}
            disabled={!swap.canReview}
            onPress={() => void swap.review()}
          />
        }
      >
        <NetworkSelector
          selectedNetworkId={networkId}
          onNetworkChange={swap.setNetworkId}
          disabled={swap.isBusy}
        />
        <SwapSides swap={swap} onChoose={setShown} />
        {!submission.unclearOutcome && (
          <SwapQuoteDisplay
            quote={quote}
            inputToken={input}
            outputToken={output}
            loading={swap.isLoading}
            error={swap.error}
            hint={hint}
            slippage={slippage}
            onRefresh={swap.refresh}
            onSlippagePress={() => setShown('slippage')}
            onRouteDetailPress={() => setShown('route')}
          />
        )}
        <GroupBlockedNotice submission={submission} />
        <ProviderLink networkId={networkId} />
      </Form>
      <TokenSelector
        {...sheet('input')}
        ownedOnly
        accountId={account.id}
        networkId={networkId}
        selectedTokenId={input?.id}
        excludeTokenId={output?.id}
        onSelect={(token) => swap.choose({ input: token })}
      />
      <TokenSelector
        {...sheet('output')}
        accountId={account.id}
        networkId={networkId}
        selectedTokenId={output?.id}
        excludeTokenId={input?.id}
        onSelect={(token) => swap.choose({ output: token })}
      />
      <SlippageSettingsModal
        {...sheet('slippage')}
        currentSlippage={slippage}
        onSave={swap.setSlippage}
      />
      {quote && input && output && (
        <RouteDetailModal
          {...sheet('route')}
          route={quote.route}
          networkId={networkId}
          inputToken={input}
          outputToken={output}
          estimatedOutput={quote.outputAmount}
          minimumOutput={quote.minimumOutputAmount}
        />
      )}
    </>
  );
}

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({ content: { gap: spacing.sm, padding: spacing.md } });
