import { useState } from 'react';
import { Text } from 'react-native';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { showDialog, type DialogButton } from '@/platform/dialogs/dialogs';
import { useTheme } from '@/theme/useTheme';
import { Row, Section } from './Section';

const long = 'Write these words down and keep them where nobody else finds them. '.repeat(30);
const cancel: DialogButton = { text: 'Cancel', style: 'cancel' };

export function Dialogs() {
  const { theme } = useTheme();
  const [answer, setAnswer] = useState('none');
  const ask = (title: string, message?: string, buttons: DialogButton[] = [{ text: 'OK' }]) =>
    showDialog(
      title,
      message,
      buttons.map((button) => ({ ...button, onPress: () => setAnswer(button.text ?? '') })),
    );

  const examples = {
    Notice: () => ask('Copied!', 'Address copied to clipboard'),
    Question: () =>
      ask('Leave this screen?', 'The payment was not sent.', [
        { text: 'Stay', style: 'cancel' },
        { text: 'Leave' },
      ]),
    Destructive: () =>
      ask('Delete account?', 'This cannot be undone without the recovery phrase.', [
        cancel,
        { text: 'Delete', style: 'destructive' },
      ]),
    Choice: () =>
      ask('Sort by', undefined, [
        { text: 'Name' },
        { text: 'Value' },
        { text: 'Amount' },
        { text: 'Remove sorting', style: 'destructive' },
        cancel,
      ]),
    Long: () => ask('Before you start', long, [{ text: 'I understand' }]),
    'Two at once': () => {
      ask('First');
      ask('Second');
    },
  };

  return (
    <Section title="Dialogs">
      <Row>
        {Object.entries(examples).map(([name, open]) => (
          <GlassButton key={name} size="sm" variant="secondary" label={name} onPress={open} />
        ))}
      </Row>
      <Text style={[theme.typography.bodySmall, { color: theme.colors.textMuted }]}>
        Last answer: {answer}
      </Text>
    </Section>
  );
}
