import { PIN_LENGTH } from '@/services/keyStore/pin/pin';
import { GlassInput, type GlassInputProps } from '@/components/ui/inputs/GlassInput';

/** A typed PIN. It never shows, and no password manager offers to keep it. */
export const PinField = (props: GlassInputProps) => (
  <GlassInput
    keyboardType="number-pad"
    maxLength={PIN_LENGTH}
    secureTextEntry
    autoComplete="off"
    textContentType="oneTimeCode"
    importantForAutofill="no"
    {...props}
  />
);
