import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { alias, extensions } from './tools/lib/browserResolution.ts';
import { CHROMIUM_ARGS, findChromium } from './tools/lib/chromium.ts';
import { closeTabs } from './tools/test/closeTabs.ts';
import { PHONE_WINDOW } from './tools/test/phoneWindow.ts';
import { pressInFrame } from './tools/test/pressInFrame.ts';
import { startWorld } from './tools/test/startWorld.ts';
import { timeouts, WAIT_MS } from './tools/test/timeouts.ts';
import { worklets } from './tools/test/worklets.ts';

// Bundled once, ahead of the first test. One that is only found while a test runs has all of them bundled anew, under new
// addresses, and what the test then imports is no longer there.
const bundledLibraries = [
  '@ledgerhq/context-module',
  '@ledgerhq/device-management-kit',
  '@ledgerhq/device-signer-kit-ethereum',
  '@noble/curves/ed25519',
  'cborg',
  'purify-ts',
  'rxjs',
  '@nktkas/hyperliquid',
  '@noble/curves/p256',
  '@noble/curves/secp256k1',
  '@noble/hashes/hkdf',
  '@noble/hashes/hmac',
  '@noble/hashes/scrypt',
  '@noble/hashes/sha2',
  '@noble/hashes/sha256',
  '@noble/hashes/sha3',
  '@noble/hashes/utils',
  '@scure/base',
  '@scure/bip32',
  '@scure/bip39',
  '@scure/bip39/wordlists/english',
  'bignumber.js',
  'croner',
  'eciesjs',
  'eventsource-parser',
  'fflate',
  'immer',
  'luxon',
  'marked',
  'nanotar',
  'qr/decode.js',
  'reselect',
  'semver',
  'valibot',
  'react',
  'react-dom',
  'react-dom/client',
  'react/jsx-runtime',
  'react/jsx-dev-runtime',
  'react-native-web',
  'react-native-reanimated',
  'react-native-gesture-handler',
  'react-native-safe-area-context',
  'react-native-screens',
  'react-native-svg',
  'react-native-view-shot',
  '@react-navigation/native',
  '@react-navigation/native-stack',
  '@react-navigation/bottom-tabs',
  '@shopify/flash-list',
  '@reduxjs/toolkit',
  '@tanstack/query-core',
  '@tanstack/react-query',
  'qr',
  'qs',
  'react-redux',
  'redux-saga',
  'redux-saga/effects',
  'viem',
  'viem/accounts',
  'viem/chains',
  'viem/utils',
  // For the page that plays a dapp.
  'ethers',
  'mipd',
];

// On Node every test file loads its libraries anew, and these are hundreds of files each. All doors of one library
// belong here together, or its classes would exist twice.
const manyFiledLibraries = [
  'viem',
  'viem/accounts',
  'viem/siwe',
  'viem/utils',
  'react-native-web',
  '@react-navigation/native',
];

export default defineConfig({
  cacheDir: '.cache/vite',
  test: {
    reporters: ['default'],
    // What passes has nothing to tell, and a log of a thousand lines hides what failed.
    silent: 'passed-only',
    // The first run bundles the libraries before the page can answer, which takes a busy machine minutes.
    browser: { connectTimeout: 10 * 60_000 },
    projects: [
      {
        resolve: { alias, extensions },
        define: { __DEV__: 'true' },
        test: {
          name: 'node',
          ...timeouts,
          environment: 'node',
          // Their modules name one another without an ending, which only a bundler understands.
          server: { deps: { inline: [/@ledgerhq/] } },
          deps: { optimizer: { ssr: { enabled: true, include: manyFiledLibraries } } },
          include: ['{packages,local,tools,app}/**/*.test.ts'],
          exclude: ['**/*.browser.test.ts', '**/node_modules/**'],
          setupFiles: ['./tools/test/patience.ts', './tools/test/node-setup.ts'],
        },
      },
      {
        resolve: { alias, extensions },
        plugins: [worklets()],
        define: { __DEV__: 'true', global: 'globalThis', 'process.env.EXPO_OS': '"web"' },
        optimizeDeps: {
          include: bundledLibraries,
          rolldownOptions: { resolve: { extensions }, moduleTypes: { '.js': 'jsx' } },
        },
        test: {
          name: 'browser',
          ...timeouts,
          include: ['{packages,app}/**/*.test.tsx', '{packages,app}/**/*.browser.test.ts'],
          // A page keeps its modules from file to file: loading the app anew for each took longer than the tests.
          isolate: false,
          setupFiles: ['./tools/test/patience.ts', './tools/test/browser-setup.ts'],
          browser: {
            enabled: true,
            headless: true,
            commands: { closeTabs, pressInFrame, startWorld },
            screenshotFailures: false,
            viewport: PHONE_WINDOW,
            provider: playwright({
              // Without it a press or an `expect.element` that fails waits out the whole test.
              actionTimeout: WAIT_MS,
              launchOptions: {
                executablePath: findChromium(),
                args: CHROMIUM_ARGS,
              },
            }),
            instances: [{ browser: 'chromium' }],
          },
        },
      },
    ],
  },
});
