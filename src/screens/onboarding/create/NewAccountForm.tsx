import { StyleSheet, Text, View } from 'react-native';
import { Form } from '@/components/shell/Form';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { Icon, type IconName } from '@/components/ui/Icon';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { Note } from '@/components/ui/content/Note';

interface NewAccountFormProps {
  accountName: string;
  onChangeAccountName: (name: string) => void;
  onGenerate: () => void;
  onBack: () => void;
}

const facts: {
  icon: IconName;
  color: 'success' | 'primary' | 'warning';
  title: string;
  text: string;
}[] = [
  {
    icon: 'shield-checkmark',
    color: 'success',
    title: 'Secure Generation',
    text: 'Your account will be generated using cryptographically secure methods',
  },
  {
    icon: 'key',
    color: 'primary',
    title: 'Unique Recovery Phrase',
    text: "You'll receive a unique 25-word recovery phrase for this account",
  },
  {
    icon: 'archive',
    color: 'warning',
    title: 'Backup Required',
    text: 'You must backup your recovery phrase to secure your account',
  },
];

/** Explains what a new account is, and asks for its name. */
export function NewAccountForm({
  accountName,
  onChangeAccountName,
  onGenerate,
  onBack,
}: NewAccountFormProps) {
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();

  return (
    <>
      <UniversalHeader
        title="Create New Account"
        showBackButton
        onBackPress={onBack}
        showAccountSelector={false}
      />
      <Form
        contentContainerStyle={styles.content}
        button={
          <GlassButton label="Generate New Account" size="lg" fullWidth onPress={onGenerate} />
        }
      >
        <View style={styles.intro}>
          <Icon name="add-circle" size={64} color={colors.primary} />
          <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.title}>
            Create New Account
          </Text>
          <Text style={styles.subtitle}>
            Generate a new account with its own unique recovery phrase. Each account has independent
            assets and transaction history.
          </Text>
        </View>
        <GlassCard>
          <View style={styles.facts}>
            {facts.map(({ icon, color, title, text }) => (
              <View key={title} style={styles.fact}>
                <Icon name={icon} size={24} color={colors[color]} />
                <View style={styles.factTexts}>
                  <Text style={styles.factTitle}>{title}</Text>
                  <Text style={styles.factText}>{text}</Text>
                </View>
              </View>
            ))}
          </View>
        </GlassCard>
        <GlassInput
          label="Account Name (optional)"
          placeholder="New account name"
          autoCapitalize="words"
          autoCorrect={false}
          returnKeyType="done"
          value={accountName}
          onChangeText={onChangeAccountName}
        />
        <Note icon="information-circle" color="primary">
          This will create a completely new account separate from your existing accounts. Make sure
          to backup the recovery phrase that will be shown next.
        </Note>
      </Form>
    </>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { padding: spacing.md, gap: spacing.md },
    intro: { alignItems: 'center', gap: spacing.sm },
    title: { ...typography.heading2, textAlign: 'center', color: colors.text },
    subtitle: { ...typography.body, textAlign: 'center', color: colors.textSecondary },
    facts: { gap: spacing.md },
    fact: { flexDirection: 'row', gap: spacing.md },
    factTexts: { flex: 1 },
    factTitle: { ...typography.body, fontWeight: '600', color: colors.text },
    factText: { ...typography.bodySmall, color: colors.textSecondary },
  });
