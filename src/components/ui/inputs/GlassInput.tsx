import { useRef, useState, type ComponentRef } from 'react';
import {
  ActivityIndicator,
  Pressable,
  StyleSheet,
  Text,
  TextInput,
  View,
  type StyleProp,
  type TextInputProps,
  type TextStyle,
  type ViewStyle,
} from 'react-native';
import { useSharedValue, withSpring } from 'react-native-reanimated';
import { springConfigs } from '@/theme/animations';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useTheme } from '@/theme/useTheme';
import { toLatinDigits } from '@/utils/numbers/latinDigits';
import { useLiveRegion } from '@/components/hooks/useLiveRegion';
import { FloatingLabel } from './FloatingLabel';
import { Icon, type IconName } from '@/components/ui/Icon';
import { inputSize, type InputSize } from './inputSize';
import { InputFrame } from './InputFrame';
import { InputIconButton } from './InputIconButton';

export interface GlassInputProps extends Omit<TextInputProps, 'style'> {
  size?: InputSize;
  label?: string;
  /** Draws the label inside the field and raises it on focus. */
  floatingLabel?: boolean;
  helperText?: string;
  error?: boolean;
  errorMessage?: string;
  leftIcon?: IconName;
  rightIcon?: IconName;
  onRightIconPress?: () => void;
  /** The name of the right icon's button for screen readers. */
  rightIconLabel?: string;
  clearButton?: boolean;
  /** The name of a spinner, which replaces the clear button. */
  busyLabel?: string;
  /** Replaces the colours for focus and error. */
  borderColor?: string;
  containerStyle?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
}

export function GlassInput({
  size = 'md',
  label,
  floatingLabel = false,
  helperText,
  error = false,
  errorMessage,
  leftIcon,
  rightIcon,
  onRightIconPress,
  rightIconLabel,
  clearButton = false,
  busyLabel,
  value,
  onChangeText,
  onFocus,
  onBlur,
  placeholder,
  borderColor,
  containerStyle,
  inputStyle,
  ...rest
}: GlassInputProps) {
  const { theme } = useTheme();
  const { colors, spacing } = theme;
  const sizes = inputSize(theme, size);
  const field = useRef<ComponentRef<typeof TextInput>>(null);
  const [focused, setFocused] = useState(false);
  const focus = useSharedValue(0);
  const hasFloatingLabel = floatingLabel && label !== undefined;
  const message = error ? errorMessage : helperText;
  const errorRegion = useLiveRegion(error ? errorMessage : undefined);
  const canClear = clearButton && !!value && !rightIcon && !busyLabel;
  const secondaryColor = error ? colors.error : colors.textMuted;

  return (
    <View style={[styles.container, hasFloatingLabel && { paddingTop: sizes.labelSize }]}>
      {label !== undefined && !floatingLabel && (
        <Text
          style={[
            styles.label,
            {
              fontSize: sizes.labelSize,
              marginBottom: spacing.xs,
              color: error ? colors.error : colors.textSecondary,
            },
          ]}
        >
          {label}
        </Text>
      )}
      <View>
        <InputFrame
          sizes={sizes}
          error={error}
          focus={focus}
          borderColor={borderColor}
          style={containerStyle}
        >
          {/* Only enlarges the touch target: the text field itself has the role and the name */}
          <Pressable
            accessible={false}
            tabIndex={-1}
            onPress={() => field.current?.focus()}
            style={[styles.row, { paddingHorizontal: sizes.padding }]}
          >
            {leftIcon && <Icon name={leftIcon} size={sizes.iconSize} color={secondaryColor} />}
            <TextInput
              ref={field}
              accessibilityLabel={label}
              accessibilityHint={message}
              aria-invalid={error}
              placeholder={floatingLabel ? undefined : placeholder}
              placeholderTextColor={colors.placeholder}
              maxFontSizeMultiplier={MAX_LABEL_SCALE}
              selectionColor={colors.primary}
              {...rest}
              value={value}
              onChangeText={
                rest.keyboardType?.endsWith('-pad')
                  ? (text) => onChangeText?.(toLatinDigits(text))
                  : onChangeText
              }
              onFocus={(event) => {
                focus.set(withSpring(1, springConfigs.snappy));
                setFocused(true);
                onFocus?.(event);
              }}
              onBlur={(event) => {
                focus.set(withSpring(0, springConfigs.snappy));
                setFocused(false);
                onBlur?.(event);
              }}
              style={[
                styles.field,
                {
                  fontSize: sizes.fontSize,
                  color: colors.text,
                  paddingLeft: leftIcon ? 8 : 0,
                  paddingRight: rightIcon || canClear || busyLabel ? 8 : 0,
                },
                inputStyle,
              ]}
            />
            {busyLabel && (
              <ActivityIndicator
                aria-label={busyLabel}
                size={sizes.iconSize}
                color={colors.primary}
              />
            )}
            {canClear && (
              <InputIconButton
                icon="close-circle"
                label="Clear text"
                size={sizes.iconSize}
                color={colors.textMuted}
                onPress={() => {
                  onChangeText?.('');
                  field.current?.focus();
                }}
              />
            )}
            {rightIcon && !onRightIconPress && (
              <Icon name={rightIcon} size={sizes.iconSize} color={secondaryColor} />
            )}
            {rightIcon && onRightIconPress && (
              <InputIconButton
                icon={rightIcon}
                label={rightIconLabel ?? rightIcon.replaceAll('-', ' ')}
                size={sizes.iconSize}
                color={secondaryColor}
                onPress={onRightIconPress}
              />
            )}
          </Pressable>
        </InputFrame>
        {hasFloatingLabel && (
          <FloatingLabel
            label={label}
            raised={focused || !!value}
            sizes={sizes}
            left={sizes.padding + (leftIcon ? sizes.iconSize + 8 : 0)}
            color={error ? colors.error : colors.text}
          />
        )}
      </View>
      {(helperText !== undefined || errorMessage !== undefined) && (
        <Text
          {...errorRegion}
          style={{
            fontSize: sizes.labelSize - 1,
            marginTop: spacing.xs,
            marginLeft: spacing.sm,
            color: secondaryColor,
          }}
        >
          {message || '\u00A0' /* the line stays, so that what is below doesn't move */}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  container: { width: '100%' },
  label: { fontWeight: '500' },
  row: { flexDirection: 'row', alignItems: 'center', flexGrow: 1 },
  field: { flex: 1, minWidth: 0, alignSelf: 'stretch', outlineWidth: 0, outlineStyle: 'solid' },
});
