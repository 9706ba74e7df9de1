import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { describeOutcome } from '@/services/transactions/send/tell/outcomeTexts';
import type { GroupSubmission } from './useGroupSubmission';

/** Explains why the account can't submit a group at the moment, if so. Place it above the button that submits. */
export function GroupBlockedNotice({ submission }: { submission: GroupSubmission }) {
  const { purpose, unclearOutcome, refusal, isBusy } = submission;
  const name = purpose === 'swap' ? 'Swap' : 'Claim';
  if (unclearOutcome)
    return (
      <>
        <Note isLive icon="time-outline" color="warning">
          {describeOutcome(unclearOutcome, purpose).message}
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
    <Note isLive icon="eye-outline" color="warning">
      {refusal}
    </Note>
  ) : null;
}
