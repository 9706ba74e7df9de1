/** The number formats to choose from, each with an example. Null stands for the phone's own format. */
export const numberLocales: { label: string; value: string | null; example: string }[] = [
  { label: 'System Default', value: null, example: '1,234.56' },
  { label: 'English (United States)', value: 'en-US', example: '1,234.56' },
  { label: 'English (United Kingdom)', value: 'en-GB', example: '1,234.56' },
  { label: 'French (France)', value: 'fr-FR', example: '1 234,56' },
  { label: 'German (Germany)', value: 'de-DE', example: '1.234,56' },
  { label: 'Spanish (Spain)', value: 'es-ES', example: '1.234,56' },
  { label: 'Japanese (Japan)', value: 'ja-JP', example: '1,234.56' },
];

/** Unknown values stand for the phone's own format, too. */
export const findNumberLocale = (stored: string | null | undefined) =>
  numberLocales.find(({ value }) => value === stored) ?? numberLocales[0]!;
