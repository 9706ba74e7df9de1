import { PIN_LENGTH } from '../../services/secure/pin';
import { GlassInput, type GlassInputProps } from '../GlassInput';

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
