import { getLocales } from 'expo-localization';

/** What the phone's number pad offers between whole numbers and decimals: "." or, often alone, ",". */
export const decimalSeparator = (): string => getLocales()[0]?.decimalSeparator || '.';
