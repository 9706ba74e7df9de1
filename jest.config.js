// Packages shipped as ES modules that Jest must compile, besides jest-expo's own list
const esm = ['@noble', 'algosdk', 'algorand-msgpack', '@txnlab', 'expo/virtual'];
const preset = require('jest-expo/jest-preset');
const babel = preset.transform['\\.[jt]sx?$'];
const moduleNameMapper = {
  '^@/(.*)$': '<rootDir>/src/$1',
  '^~/(.*)$': '<rootDir>/$1',
  '^@txnlab/deflex$': '<rootDir>/node_modules/@txnlab/deflex/dist/index.mjs', // has no "require" entry
};

module.exports = {
  projects: [
    {
      displayName: 'unit',
      testMatch: ['<rootDir>/{src,devnet,tests}/**/*.test.ts'],
      testEnvironment: 'node',
      // Of a module with platform variants, Node can run the browser's
      moduleFileExtensions: ['web.ts', 'ts', 'web.tsx', 'tsx', 'js', 'mjs', 'json'],
      moduleNameMapper: {
        ...moduleNameMapper,
        '\\.(png|jpg|svg|ttf|wasm)$': '<rootDir>/tests/support/assetStub.js',
      },
      transform: { '\\.m?[jt]sx?$': babel },
      transformIgnorePatterns: [`/node_modules/(?!(${esm.join('|')})/)`],
      setupFiles: ['fake-indexeddb/auto'],
    },
    {
      displayName: 'ui',
      preset: 'jest-expo',
      testMatch: ['<rootDir>/src/**/*.test.tsx'],
      resolver: 'react-native-reanimated/jest/resolver',
      moduleNameMapper,
      transform: { '\\.mjs$': babel },
      transformIgnorePatterns: preset.transformIgnorePatterns.map((pattern) =>
        pattern.replace('(?!(.pnpm|', `(?!(.pnpm|${esm.join('|')}|`),
      ),
      setupFilesAfterEnv: ['./jest.setup.js'],
    },
  ],
};
