import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import { use, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSecretScreen } from '@/components/hooks/useSecretScreen';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { TabBarHeight } from '@/components/ui/layout/TabBarHeight';
import { KeyboardAwareScrollView } from '@/components/ui/layout/KeyboardAwareScrollView';
import { Screen } from '@/components/ui/layout/Screen';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import type { RouteParamList } from '@/navigation/routes';
import { PhraseOrigin } from './PhraseOrigin';
import { PhraseProblem } from './PhraseProblem';
import { SuggestionBar, suggestionBarHeight } from './SuggestionBar';
import { WordSlot } from './WordSlot';
import { useMnemonicImport } from './useMnemonicImport';
import { usePhraseEntry } from './usePhraseEntry';
import { useSlotLayout } from './useSlotLayout';
import { useBackToSettings } from '@/screens/onboarding/useBackToSettings';

/** Imports an account by its recovery phrase of 25 words, typed or pasted. */
export function MnemonicImportScreen() {
  const navigation = useNavigation();
  const { params } = useRoute<RouteProp<RouteParamList, 'MnemonicImport'>>();
  const styles = useThemedStyles(createStyles);
  const bottomPadding = useBottomPadding();
  const tabBarHeight = use(TabBarHeight);
  const [accountName, setAccountName] = useState('');
  const phrase = usePhraseEntry();
  const { width, fontSize } = useSlotLayout();
  const { isImporting, hasWrongChecksum, importPhrase } = useMnemonicImport(
    params?.isOnboarding === true,
  );
  const { active, suggestions, clear } = phrase;

  useBackToSettings();
  useSecretScreen(clear);

  const buttonState = {
    disabled: !phrase.isComplete || isImporting,
    onPress: () => importPhrase(phrase.slots, accountName, clearForm),
  };
  const clearForm = () => {
    clear();
    setAccountName('');
  };

  return (
    <Screen>
      <UniversalHeader
        title="Import Account"
        showBackButton
        onBackPress={() => navigation.goBack()}
        showAccountSelector={false}
        rightAction={
          <GlassButton size="sm" label={isImporting ? 'Importing...' : 'Import'} {...buttonState} />
        }
      />
      <PhraseOrigin isPasted={phrase.isPasted} foreignLength={phrase.foreignLength} />
      <KeyboardAwareScrollView
        extraScrollHeight={suggestionBarHeight}
        contentContainerStyle={[
          styles.content,
          { paddingBottom: bottomPadding + suggestionBarHeight },
        ]}
      >
        <View style={styles.texts}>
          <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.title}>
            Enter your 25-word recovery phrase
          </Text>
          <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.text}>
            Type each word or paste your entire recovery phrase. Word suggestions will appear above
            your keyboard.
          </Text>
        </View>
        <View style={styles.grid}>
          {phrase.slots.map((text, slot) => (
            <View key={slot} style={[styles.cell, { width }]}>
              <WordSlot
                slot={slot}
                text={text}
                isWrong={phrase.wrongSlots.includes(slot)}
                fontSize={fontSize}
                attach={phrase.attach}
                onChange={phrase.handleChange}
                onFocus={phrase.handleFocus}
                onBlur={phrase.handleBlur}
                onSubmit={phrase.handleSubmit}
              />
            </View>
          ))}
        </View>
        <PhraseProblem
          wrongSlots={phrase.wrongSlots}
          hasWrongChecksum={hasWrongChecksum(phrase.slots)}
          onCorrect={phrase.focus}
        />
        <GlassInput
          label="Account Name (optional)"
          placeholder="Imported account name"
          autoCapitalize="words"
          autoCorrect={false}
          returnKeyType="done"
          value={accountName}
          onChangeText={setAccountName}
        />
        <GlassButton
          size="lg"
          fullWidth
          label={isImporting ? 'Importing...' : 'Import Account'}
          {...buttonState}
        />
      </KeyboardAwareScrollView>
      {active !== undefined && suggestions.length > 0 && (
        <SuggestionBar
          suggestions={suggestions}
          typedLength={phrase.slots[active]?.trim().length ?? 0}
          bottomInset={tabBarHeight ?? 0}
          onPressIn={phrase.keepSuggestions}
          onChoose={phrase.chooseSuggestion}
        />
      )}
    </Screen>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { padding: spacing.md, gap: spacing.lg },
    texts: { gap: spacing.xs },
    title: { ...typography.heading3, textAlign: 'center', color: colors.text },
    text: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
    grid: { flexDirection: 'row', flexWrap: 'wrap', margin: -spacing.xs },
    cell: { padding: spacing.xs },
  });
