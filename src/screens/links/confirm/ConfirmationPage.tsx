import { type ReactNode, useState } from 'react';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { Footer } from '@/components/shell/Footer';
import { useCloseScreen } from '@/components/shell/useCloseScreen';
import { handleHigherFee } from '@/components/signing/outcome/handleHigherFee';
import { showOutcome } from '@/components/signing/outcome/showOutcome';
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
import { explainFailure } from '@/services/transactions/send/explainFailure';
import { describeOutcome, wasSent } from '@/services/transactions/send/outcome';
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
  const [failure, setFailure] = useState<string>();
  // Prevents a second submission if the page is visible again after a screen above it was closed
  const [isDone, setIsDone] = useState(false);
  const { isBusy, run } = useOneAtATime();
  const leave = useCloseScreen();
  const { send, modal: signing } = useSending({ onEnd: report });

  function report({ outcome, error }: SigningResult): void {
    if (handleHigherFee(error, fee.networkId, fee.setHigherCost)) return;
    if (!outcome) {
      const reason = error && explainFailure(error);
      setFailure(reason || 'Transaction failed');
      showDialog('Transaction Failed', reason || 'Failed to submit transaction');
      return;
    }
    setIsDone(wasSent(outcome));
    setFailure(wasSent(outcome) ? undefined : describeOutcome(outcome).message);
    showOutcome(outcome, {
      success: { title: 'Success', message: describeSuccess(outcome.transactionId) },
      needsConfirmation: true,
      onSent: leave,
      onFinished: (finished) => report({ success: false, outcome: finished }),
    });
  }

  const confirm = () =>
    run(async () => {
      setFailure(undefined);
      const prepared = prepare?.();
      if (prepared) await send({ ...prepared, maxCost: fee.cost, summary: title });
    });

  const notice = failure ? (
    <Note icon="alert-circle" color="error">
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
        label={action}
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
          <ListSkeleton label="Reading the transaction..." />
        )}
        {children}
      </LinkPage>
      <UnifiedTransactionAuthModal {...modal} {...signing} />
    </>
  );
}

const isMoreThanFee = ({ sent, nfts, allowed, called, controllers }: Cost) =>
  [...sent, ...nfts, ...allowed, ...called, ...controllers].length > 0;
