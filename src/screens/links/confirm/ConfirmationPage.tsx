import { type ReactNode, useState } from 'react';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { Footer } from '@/components/shell/Footer';
import { useCloseScreen } from '@/components/shell/useCloseScreen';
import { handleHigherFee } from '@/components/signing/outcome/handleHigherFee';
import { finishAndWait, showOutcome } from '@/components/signing/outcome/showOutcome';
import { WaitingCard } from '@/components/signing/outcome/WaitingCard';
import { CostOverview } from '@/components/signing/review/CostOverview';
import { hasRisks, RiskTitles } from '@/components/signing/review/RiskTitles';
import { TransactionSummary } from '@/components/signing/review/TransactionSummary';
import { useRequestReview } from '@/components/signing/review/useRequestReview';
import { UnifiedTransactionAuthModal } from '@/components/signing/transaction/UnifiedTransactionAuthModal';
import { useSending } from '@/components/signing/transaction/useSending';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { ListSkeleton } from '@/components/ui/rows/ListSkeleton';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { showDialog } from '@/platform/dialogs/dialogs';
import { LinkPage } from '@/screens/links/LinkPage';
import type { Cost } from '@/services/transactions/review/cost';
import { explainFailure } from '@/services/transactions/explainFailure';
import {
  isFulfilled,
  isUnclear,
  type SendOutcome,
} from '@/services/transactions/send/tell/outcome';
import { describeOutcome } from '@/services/transactions/send/tell/outcomeTexts';
import type { SigningRequest, SigningResult } from '@/services/transactions/types';
import type { LinkFee } from './useLinkFee';

interface ConfirmationPageProps {
  title: string;
  /** The label of the confirmation button. */
  action: string;
  modal: { title: string; message: string };
  fee: LinkFee;
  /**
   * Creates the signing request. If that is impossible, it shows the reason and returns undefined. Absent if the sender
   * is not an account of the wallet.
   */
  prepare?: () => SigningRequest | undefined;
  describeSuccess: (transactionId: string) => string;
  /** What will be signed (see `previewRequest`). */
  transactions: string[];
  /** Shown above the review of the transaction. */
  intro?: ReactNode;
  children: ReactNode;
}

/** Shows a transaction that a link requests, signs and submits it, and reports the outcome. */
export function ConfirmationPage(props: ConfirmationPageProps) {
  const { title, action, modal, fee, prepare, describeSuccess, intro, children } = props;
  const { items, costs, labels, isSettled } = useRequestReview(props.transactions);
  const [error, setError] = useState<string>();
  const [outcome, setOutcome] = useState<SendOutcome>();
  // Prevents a second submission if the page is visible again after a screen above it was closed
  const isDone = outcome !== undefined && isFulfilled(outcome);
  const unclear = outcome && isUnclear(outcome) ? outcome : undefined;
  const { isBusy, run } = useOneAtATime();
  const leave = useCloseScreen();
  const subject = title.toLowerCase();
  const { send, modal: signing } = useSending({
    subject,
    done: `made this ${subject}`,
    onEnd: report,
  });

  function report(result: SigningResult): void {
    if (handleHigherFee(result.error, fee.networkId, fee.setHigherCost)) return;
    if (!result.outcome) {
      const reason = result.error && explainFailure(result.error);
      setError(reason || 'Transaction failed');
      showDialog('Transaction Failed', reason || 'Failed to submit transaction');
      return;
    }
    setOutcome(result.outcome);
    showOutcome(result.outcome, {
      subject,
      success: { title: 'Success', message: describeSuccess(result.outcome.transactionId) },
      needsConfirmation: true,
      onSent: leave,
      onFinished: (finished) => report({ success: false, outcome: finished }),
    });
  }

  const confirm = () =>
    run(async () => {
      if (unclear) return report({ success: false, outcome: await finishAndWait(unclear) });
      setError(undefined);
      setOutcome(undefined);
      const prepared = prepare?.();
      if (prepared) await send({ ...prepared, maxCost: fee.cost });
    });

  const failure = error ?? (outcome && !isDone && describeOutcome(outcome, subject).message);
  const notice = failure ? (
    <Note icon="alert-circle" color={unclear ? 'warning' : 'error'}>
      {failure}
    </Note>
  ) : (
    <RiskTitles items={items} />
  );
  const footer = (
    <Footer notice={notice}>
      <GlassButton
        fullWidth
        size="lg"
        variant="secondary"
        label={isDone ? 'Close' : 'Cancel'}
        onPress={leave}
      />
      <GlassButton
        fullWidth
        size="lg"
        variant={hasRisks(items) ? 'danger' : 'primary'}
        label={unclear ? 'Try Again' : action}
        loading={!isSettled || isBusy}
        disabled={!prepare || isDone}
        onPress={() => void confirm()}
      />
    </Footer>
  );
  return (
    <>
      <LinkPage title={title} footer={footer}>
        {intro}
        {/* Above the rest, because a link could hide this below a long list of arguments */}
        {isSettled ? (
          <>
            {costs.filter(isMoreThanFee).map((cost, i) => (
              <GlassCard key={i}>
                <CostOverview cost={cost} labels={labels} />
              </GlassCard>
            ))}
            {items.map((item, i) => (
              <TransactionSummary key={i} item={item} labels={labels} />
            ))}
          </>
        ) : (
          <ListSkeleton showsLabel label="Reading the transaction..." />
        )}
        {children}
      </LinkPage>
      <UnifiedTransactionAuthModal {...modal} {...signing} />
      <WaitingCard />
    </>
  );
}

const isMoreThanFee = ({ sent, nfts, allowed, called, controllers }: Cost) =>
  [...sent, ...nfts, ...allowed, ...called, ...controllers].length > 0;
