import { GlassButton } from '../../../src/components/GlassButton';
import { showDialog } from '../../../src/platform/dialogs';
import { Row, Section } from './Section';

const long = 'Write these words down and keep them where nobody else finds them. '.repeat(30);

const examples = {
  Notice: () => showDialog('Copied!', 'Address copied to clipboard'),
  Question: () =>
    showDialog('Leave this screen?', 'The payment was not sent.', [
      { text: 'Stay', style: 'cancel' },
      { text: 'Leave' },
    ]),
  Destructive: () =>
    showDialog('Delete account?', 'This cannot be undone without the recovery phrase.', [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Delete', style: 'destructive' },
    ]),
  Choice: () =>
    showDialog('Sort by', undefined, [
      { text: 'Name' },
      { text: 'Value' },
      { text: 'Amount' },
      { text: 'Remove sorting', style: 'destructive' },
      { text: 'Cancel', style: 'cancel' },
    ]),
  Long: () => showDialog('Before you start', long, [{ text: 'I understand' }]),
};

export const Dialogs = () => (
  <Section title="Dialogs">
    <Row>
      {Object.entries(examples).map(([name, open]) => (
        <GlassButton key={name} size="sm" variant="secondary" label={name} onPress={open} />
      ))}
    </Row>
  </Section>
);
