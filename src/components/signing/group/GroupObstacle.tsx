import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { describeOutcome } from '@/services/transactions/send/outcome';
import type { GroupSubmission } from './useGroupSubmission';

/** Why no group can be offered at the moment, if there is a reason; stands above the button that would. */
export function GroupObstacle({ submission }: { submission: GroupSubmission }) {
  const { purpose, unsettled, refusal, isBusy, finishEarlier } = submission;
  if (unsettled)
    return (
      <>
        <Note icon="time-outline" color="warning">
          {describeOutcome(unsettled, purpose).message}
        </Note>
        <GlassButton
          variant="secondary"
          icon="refresh"
          label={`Finish This ${purpose === 'swap' ? 'Swap' : 'Claim'}`}
          loading={isBusy}
          onPress={finishEarlier}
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
