import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { describeOutcome } from '@/services/transactions/send/outcome';
import type { GroupSubmission } from './useGroupSubmission';

/** Why no group can be offered at the moment, if there is a reason; stands above the button that would. */
export function GroupObstacle({ submission }: { submission: GroupSubmission }) {
  const { purpose, unsettled, refusal, isBusy } = submission;
  const name = purpose === 'swap' ? 'Swap' : 'Claim';
  if (unsettled)
    return (
      <>
        <Note icon="time-outline" color="warning">
          {describeOutcome(unsettled, purpose).message}
        </Note>
        <GlassButton
          variant="secondary"
          icon="refresh"
          label={`Finish This ${name}`}
          loading={isBusy}
          onPress={submission.finishEarlier}
          fullWidth
        />
        <GlassButton
          variant="ghost"
          label={`Give Up This ${name}`}
          disabled={isBusy}
          onPress={() => void submission.giveUpEarlier()}
          fullWidth
        />
      </>
    );
  return refusal ? (
    <Note icon="eye-outline" color="warning">
      {refusal}
    </Note>
  ) : null;
}
