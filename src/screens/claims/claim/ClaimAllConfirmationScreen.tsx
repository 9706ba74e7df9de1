import {
  type NavigationProp,
  type RouteProp,
  useNavigation,
  useRoute,
} from '@react-navigation/native';

import { Note } from '@/components/ui/content/Note';
import { DetailCard } from '@/components/ui/rows/DetailRow';
import type { RouteParamList } from '@/navigation/routes';
import { amountText, sumByToken, tokenCount } from '@/screens/claims/claimTexts';
import { TokenLine } from '@/screens/claims/TokenLine';
import {
  CLAIM_NETWORK,
  type ClaimableItem,
  fromSerializableClaimableItem,
  toSerializableClaimableItem,
} from '@/services/claims/claimableItem';
import { Arc200TransactionService } from '@/services/transactions/create/Arc200TransactionService';
import { ClaimPage } from './ClaimPage';

/** Claims several allowances in one atomic group. */
export function ClaimAllConfirmationScreen() {
  const { params } = useRoute<RouteProp<RouteParamList, 'ClaimAllConfirmation'>>();
  const { setParams } = useNavigation<NavigationProp<RouteParamList, 'ClaimAllConfirmation'>>();
  const all = params.items.map(fromSerializableClaimableItem);
  return (
    <ClaimPage
      title="Claim All Tokens"
      all={all}
      onChange={(remaining) => setParams({ items: remaining.map(toSerializableClaimableItem) })}
      signingTitle={(items) => `Claim ${tokenCount(items.length)}`}
      build={(claims) =>
        Arc200TransactionService.buildBatchClaimTransactionGroup(claims, CLAIM_NETWORK)
      }
      feeLabel="Estimated Max Fee"
      describe={(items) => ({
        content: <Summary items={items} />,
        buttonLabel: `Claim ${tokenCount(items.length)}`,
        note: <Notes count={items.length} remaining={all.length - items.length} />,
      })}
    />
  );
}

const Summary = ({ items }: { items: ClaimableItem[] }) => (
  <DetailCard title={`Claiming ${tokenCount(items.length)}`}>
    {sumByToken(items).map((sum) => (
      <TokenLine
        key={sum.contractId}
        item={sum}
        subtitle={sum.sources > 1 ? `from ${sum.sources} sources` : undefined}
        amount={amountText(sum, 4)}
      />
    ))}
  </DetailCard>
);

const Notes = ({ count, remaining }: { count: number; remaining: number }) => (
  <>
    {remaining > 0 && (
      <Note icon="layers-outline" color="primary">
        {`One transaction has room for these ${count}. The other ${remaining === 1 ? 'one' : remaining} can be claimed after it.`}
      </Note>
    )}
    <Note icon="information-circle" color="warning">
      All tokens will be claimed in a single atomic transaction. If any claim fails, the entire
      transaction will be reverted.
    </Note>
  </>
);
