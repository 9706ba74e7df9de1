import { PIN_LENGTH } from '@/services/keyStore/pin/pin';
import { GlassInput, type GlassInputProps } from '@/components/ui/inputs/GlassInput';

/** A text field for a PIN. It hides the digits, and password managers don't offer to save them. */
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
