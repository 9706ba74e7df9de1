const expo = require('eslint-config-expo/flat');
const globals = require('globals');
const { defineConfig } = require('eslint/config');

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
              message: 'It would open above the lock screen: take platform/dialogs or AppModal.',
            },
          ],
        },
      ],
    },
  },
  { files: ['**/*.test.ts*', 'jest.setup.js'], languageOptions: { globals: globals.jest } },
  {
    files: ['scripts/**', '*.js', '*.cjs', 'tests/**'],
    languageOptions: { globals: globals.node },
  },
]);
