/*
 * Collects the components that tell the user something: notes in three colours, a quotation, a
 * risk note, a retry notice, count badges and a page notice. Their texts are fixed and their
 * handlers empty, so retrying has no effect here.
 */
import { View } from 'react-native';
import { RiskNote } from '@/components/signing/review/RiskNote';
import { CountBadge } from '@/components/ui/content/CountBadge';
import { Note } from '@/components/ui/content/Note';
import { Quotation } from '@/components/ui/content/Quotation';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { RetryNotice } from '@/components/ui/content/RetryNotice';
import { Section } from './Section';

/**
 * The quotation contains an empty line, which shows how line breaks are drawn, and the badges get
 * counts of one and of three digits, which need different widths.
 */
export function Notices() {
  return (
    <Section title="Notices">
      {(['primary', 'warning', 'error'] as const).map((color) => (
        <Note key={color} icon="information-circle" color={color}>
          Something to know before going on.
        </Note>
      ))}
      <Quotation>{'Thanks for lunch.\n\nSee you on Friday!'}</Quotation>
      <RiskNote title="Empties the account" explanation="Something that its signer may regret." />
      <RetryNotice text="No connection. What is shown may be old." onRetry={() => {}} />
      <View style={{ flexDirection: 'row', gap: 8 }}>
        <CountBadge count={3} />
        <CountBadge count={100} isUrgent />
      </View>
      <PageNotice
        icon="cloud-offline-outline"
        title="Nothing to show"
        text="And why not."
        onRetry={() => {}}
      />
    </Section>
  );
}
