const expo = require('eslint-config-expo/flat');
const globals = require('globals');
const { defineConfig } = require('eslint/config');

const notOnPhones = "This is missing in the phones' JavaScript engine.";
const missingOnPhones = [
  { property: 'toSorted' },
  { property: 'subtle' },
  { object: 'Array', property: 'fromAsync' },
  ...['PluralRules', 'RelativeTimeFormat', 'ListFormat', 'Segmenter', 'Locale'].map((property) => ({
    object: 'Intl',
    property,
  })),
].map((missing) => ({ ...missing, message: notOnPhones }));

/** Feature code must use what the messages name: these don't protect the user's money. */
const unprotected = [
  ...['submitTransaction', 'sendRawTransaction'].map((property) => ({
    property,
    message: 'Submit through services/transactions/send, which prevents duplicate payments.',
  })),
  ...['getSigningInfo', 'findSigningAccount'].map((property) => ({
    property,
    message: 'Use findSigner (services/secure/signers), which also knows why nobody can sign.',
  })),
];

module.exports = defineConfig([
  { ignores: ['dist*', 'android', 'ios', 'node_modules', 'playwright-report', 'test-results'] },
  expo,
  { settings: { react: { version: '19.3' } } }, // eslint-plugin-react's own detection crashes on ESLint 10
  { rules: { 'import/no-unresolved': 'off' } }, // TypeScript checks imports
  // TypeScript checks redeclarations too, and allows a constant and a type of one name
  { files: ['**/*.ts', '**/*.tsx'], rules: { '@typescript-eslint/no-redeclare': 'off' } },
  {
    files: ['src/**'],
    ignores: ['src/platform/**', 'src/components/modals/AppModal.tsx', '**/*.test.tsx'],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          paths: [
            {
              name: 'react-native',
              importNames: ['Alert', 'Modal'],
              message: 'It would open above the lock screen. Use platform/dialogs or AppModal.',
            },
            {
              name: '@/platform/storage/setting',
              importNames: ['setting'],
              message:
                'Add settings to services/preferences/settings, which backup, restore and reset use.',
            },
          ],
        },
      ],
    },
  },
  {
    files: ['src/services/preferences/settings.ts', 'src/theme/settings/storedTheme.ts'],
    rules: { 'no-restricted-imports': 'off' },
  },
  {
    files: ['src/**'],
    ignores: ['**/*.web.*', '**/*.test.*'],
    rules: {
      'no-restricted-properties': ['error', ...missingOnPhones, ...unprotected],
      'no-restricted-syntax': [
        'error',
        {
          selector: "MemberExpression[object.property.name='crypto'][property.name='randomUUID']",
          message: notOnPhones,
        },
        {
          selector:
            "CallExpression[arguments.0.value=/^(hex|base64|utf-?8|ascii|latin1)$/] > MemberExpression[property.name='toString'][object.callee.property.name='subarray']",
          message: 'On phones `subarray` of a Buffer returns a Uint8Array. Wrap it in Buffer.from.',
        },
        {
          selector:
            "JSXAttribute[name.name='accessibilityLiveRegion'], JSXOpeningElement[name.name!='LiveText'] > JSXAttribute[value.value='alert']",
          message: 'iPhones ignore it. Use LiveText or useLiveRegion.',
        },
      ],
      // The platform's own `crypto` has the same name, and also works on phones
      'no-restricted-globals': ['error', { name: 'crypto', message: 'Use platform/adapters.' }],
    },
  },
  {
    files: [
      'src/services/network/node/submission.ts',
      'src/services/transactions/send/submitEntry.ts',
    ],
    rules: { 'no-restricted-properties': ['error', ...missingOnPhones] },
  },
  {
    // Functions of native modules sometimes become asynchronous in a new version, which the types alone don't report
    files: ['src/platform/**/*.{ts,tsx}'],
    languageOptions: { parserOptions: { projectService: true } },
    rules: { '@typescript-eslint/no-floating-promises': 'error' },
  },
  { files: ['**/*.test.ts*', 'jest.setup.js'], languageOptions: { globals: globals.jest } },
  {
    files: ['scripts/**', 'config/**', '*.js', '*.cjs', 'tests/**'],
    languageOptions: { globals: globals.node },
  },
]);
