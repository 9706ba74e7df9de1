// Packages shipped as ES modules that Jest must compile, besides jest-expo's own list
const esm = [
  'yoga-layout',
  '@noble',
  'algosdk',
  'algorand-msgpack',
  '@txnlab',
  'expo/virtual',
  '@walletconnect/react-native-compat',
];
const preset = require('jest-expo/jest-preset');
const babel = preset.transform['\\.[jt]sx?$'];
const moduleNameMapper = {
  '^@/(.*)$': '<rootDir>/src/$1',
  '^~/(.*)$': '<rootDir>/$1',
  '^@txnlab/deflex$': '<rootDir>/node_modules/@txnlab/deflex/dist/index.mjs', // has no "require" entry
};

process.env.EXPO_PUBLIC_USE_RN_FETCH = '1'; // leaves Node's fetch in place, which reaches the devnet
// Tests without a devnet of their own must not find that of `npm start`: nothing can listen on port 0
process.env.EXPO_PUBLIC_DEVNET = 'http://localhost:0';

const inNode = {
  testEnvironment: './tests/support/jest/node.js',
  transform: { '\\.m?[jt]sx?$': babel },
  transformIgnorePatterns: [`/node_modules/(?!(${esm.join('|')})/)`],
};

const onPhone = (name) => ({
  preset: name,
  testEnvironment: './tests/support/jest/phone.js',
  resolver: 'react-native-reanimated/jest/resolver',
  moduleNameMapper,
  transform: { '\\.mjs$': require(`${name}/jest-preset`).transform['\\.[jt]sx?$'] },
  transformIgnorePatterns: preset.transformIgnorePatterns.map((pattern) =>
    pattern.replace('(?!(.pnpm|', `(?!(.pnpm|${esm.join('|')}|`),
  ),
});

module.exports = {
  // The defaults of five seconds for a test and half a second for a worker's exit are too short on a busy machine
  testTimeout: 120_000,
  workerGracefulExitTimeout: 10_000,
  projects: [
    {
      ...inNode,
      displayName: 'unit',
      testMatch: ['<rootDir>/{src,devnet,config,tests}/**/*.test.ts'],
      testPathIgnorePatterns: ['/node_modules/', '/tests/phoneBundle/'],
      // Node can run the browser variants of modules (`x.web.ts`)
      moduleFileExtensions: ['web.ts', 'ts', 'web.tsx', 'tsx', 'js', 'mjs', 'json'],
      moduleNameMapper: {
        // Reads the version of the installed app, which doesn't exist in Node
        '/platform/updates/buildInfo$': '<rootDir>/tests/support/jest/buildInfo.js',
        ...moduleNameMapper,
        '\\.(png|jpg|svg|ttf|wasm)$': '<rootDir>/tests/support/jest/assetStub.js',
      },
      setupFiles: ['fake-indexeddb/auto'],
    },
    {
      ...inNode,
      displayName: 'bundle',
      testMatch: ['<rootDir>/tests/phoneBundle/*.test.ts'],
      moduleNameMapper,
      globalSetup: './tests/phoneBundle/buildBundles.ts',
    },
    {
      ...onPhone('jest-expo'),
      displayName: 'ui',
      testMatch: [
        '<rootDir>/{src,tests/everyAccount,tests/whatIsSigned,tests/wordsOfOthers}/**/*.test.tsx',
      ],
      setupFilesAfterEnv: ['./jest.setup.js'],
    },
    // Run the whole app with the phones' platform files. Only native modules are replaced
    ...['ios', 'android'].map((os) => ({
      ...onPhone(`jest-expo/${os}`),
      displayName: os,
      testMatch: ['<rootDir>/tests/phone/*.test.tsx'],
      setupFilesAfterEnv: ['./tests/phone/nativeModules.ts'],
    })),
  ],
};
