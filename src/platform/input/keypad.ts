import { getLocales } from 'expo-localization';

/** The decimal separator on the phone's number pad. Many pads offer only a comma. */
export const decimalSeparator = (): string => getLocales()[0]?.decimalSeparator || '.';
