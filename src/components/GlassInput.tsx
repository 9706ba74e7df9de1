import { useRef, useState, type ComponentRef } from 'react';
import {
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
import Animated, {
  interpolate,
  interpolateColor,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
} from 'react-native-reanimated';
import { springConfigs } from '../theme/animations';
import { useTheme } from '../theme/useTheme';
import { FloatingLabel } from './FloatingLabel';
import { Icon, type IconName } from './Icon';
import { inputSize, type InputSize } from './inputLook';
import { SafeBlurView } from './SafeBlurView';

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
  /** What screen readers call the right icon's button. */
  rightIconLabel?: string;
  clearButton?: boolean;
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
  value,
  onChangeText,
  onFocus,
  onBlur,
  placeholder,
  containerStyle,
  inputStyle,
  ...rest
}: GlassInputProps) {
  const { theme } = useTheme();
  const { colors, spacing } = theme;
  const dark = theme.mode === 'dark';
  const sizes = inputSize(theme, size);
  const field = useRef<ComponentRef<typeof TextInput>>(null);
  const [raised, setRaised] = useState(Boolean(value));

  const focus = useSharedValue(0);
  // Without a picture to blur, a border of light alone would not show where the field is
  const borderFrom = theme.backgroundImageUrl ? colors.glassBorder : colors.inputBorder;
  const borderTo = error ? colors.error : colors.primary;
  const border = useAnimatedStyle(() => ({
    borderColor: interpolateColor(focus.get(), [0, 1], [borderFrom, borderTo]),
    borderWidth: interpolate(focus.get(), [0, 1], [1, 1.5]),
  }));
  const glow = useAnimatedStyle(() => ({ opacity: focus.get() * (error ? 0.15 : 0.25) }));

  const floats = floatingLabel && label !== undefined;
  const message = error ? errorMessage : helperText;
  const clearable = clearButton && !!value && !rightIcon;
  const quiet = error ? colors.error : colors.textMuted;
  const fill = theme.backgroundImageUrl
    ? dark
      ? 'rgba(0, 0, 0, 0.35)'
      : 'rgba(255, 255, 255, 0.4)'
    : colors.inputBackground;

  return (
    <View style={[styles.whole, floats && { paddingTop: sizes.labelSize }]}>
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
        <Animated.View
          style={[
            styles.box,
            { minHeight: sizes.height, borderRadius: sizes.borderRadius },
            border,
            containerStyle,
          ]}
        >
          <Animated.View
            style={[
              styles.layer,
              styles.glow,
              { backgroundColor: error ? colors.glowError : colors.glowPrimary },
              glow,
            ]}
          />
          {theme.backgroundImageUrl && (
            <SafeBlurView
              intensity={theme.glass.light.blur}
              tint={dark ? 'dark' : 'light'}
              style={[styles.layer, { borderRadius: sizes.borderRadius }]}
            />
          )}
          <View style={[styles.layer, { backgroundColor: fill }]} />
          {/* Only a larger place to tap: the field itself is what has a role and a name */}
          <Pressable
            accessible={false}
            tabIndex={-1}
            onPress={() => field.current?.focus()}
            style={[styles.row, { paddingHorizontal: sizes.padding }]}
          >
            {leftIcon && <Icon name={leftIcon} size={sizes.iconSize} color={quiet} />}
            <TextInput
              ref={field}
              accessibilityLabel={label}
              accessibilityHint={message}
              aria-invalid={error}
              placeholder={floatingLabel ? undefined : placeholder}
              placeholderTextColor={colors.placeholder}
              selectionColor={colors.primary}
              {...rest}
              value={value}
              onChangeText={onChangeText}
              onFocus={(event) => {
                focus.set(withSpring(1, springConfigs.snappy));
                setRaised(true);
                onFocus?.(event);
              }}
              onBlur={(event) => {
                focus.set(withSpring(0, springConfigs.snappy));
                setRaised(Boolean(value));
                onBlur?.(event);
              }}
              style={[
                styles.field,
                {
                  fontSize: sizes.fontSize,
                  color: colors.text,
                  paddingLeft: leftIcon ? 8 : 0,
                  paddingRight: rightIcon || clearable ? 8 : 0,
                },
                inputStyle,
              ]}
            />
            {clearable && (
              <Pressable
                accessibilityRole="button"
                accessibilityLabel="Clear text"
                hitSlop={8}
                onPress={() => {
                  onChangeText?.('');
                  field.current?.focus();
                }}
              >
                <Icon name="close-circle" size={sizes.iconSize} color={colors.textMuted} />
              </Pressable>
            )}
            {rightIcon &&
              (onRightIconPress ? (
                <Pressable
                  accessibilityRole="button"
                  accessibilityLabel={rightIconLabel ?? rightIcon.replaceAll('-', ' ')}
                  hitSlop={8}
                  onPress={onRightIconPress}
                >
                  <Icon name={rightIcon} size={sizes.iconSize} color={quiet} />
                </Pressable>
              ) : (
                <Icon name={rightIcon} size={sizes.iconSize} color={quiet} />
              ))}
          </Pressable>
        </Animated.View>
        {floats && (
          <FloatingLabel
            label={label}
            raised={raised}
            sizes={sizes}
            left={sizes.padding + (leftIcon ? sizes.iconSize + 8 : 0)}
            color={error ? colors.error : colors.text}
          />
        )}
      </View>
      {(helperText !== undefined || errorMessage !== undefined) && (
        <Text
          accessibilityLiveRegion={error ? 'polite' : 'none'}
          style={{
            fontSize: sizes.labelSize - 1,
            marginTop: spacing.xs,
            marginLeft: spacing.sm,
            color: quiet,
          }}
        >
          {message}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  whole: { width: '100%' },
  label: { fontWeight: '500' },
  box: { overflow: 'hidden', justifyContent: 'center' },
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  glow: { transform: [{ scale: 1.08 }] },
  row: { flexDirection: 'row', alignItems: 'center', flexGrow: 1 },
  field: { flex: 1, minWidth: 0, alignSelf: 'stretch', outlineWidth: 0, outlineStyle: 'solid' },
});
