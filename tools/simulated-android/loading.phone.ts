import { expect, inject, it } from 'vitest';
import { readAndroidBundle } from './AndroidBundle';
import { SimulatedAndroid } from './SimulatedAndroid';
import { START_POINTS } from './startPoints';

const bundle = readAndroidBundle(inject('androidFolder'));

// Most modules first run deep in a flow, which the other tests cover in a browser only.
it('every module of the bundle, of the libraries too, loads with what the phone has', async () => {
  const phone = await START_POINTS.login(bundle);
  // Expo's polyfill for it is only loaded when this name is read.
  phone.evaluate('structuredClone');
  // React Native's own include those of its old architecture and for development, which no release can load.
  const files = [...bundle.files.values()].filter((file) => !file.startsWith('node_modules/react-native/'));
  const failures = files.flatMap((file) => {
    try {
      phone.load(file);
      return [];
    } catch (error) {
      return [`${file}: ${error}`];
    }
  });
  expect(failures).toEqual([]);
});

it('the simulated phone lacks what the real one lacks', () => {
  const names = ['WebAssembly', 'FinalizationRegistry', '[].toSorted', 'Symbol.dispose', 'Intl.RelativeTimeFormat'];
  const phone = new SimulatedAndroid(bundle);
  expect(names.filter((name) => phone.evaluate(`typeof ${name}`) !== 'undefined')).toEqual([]);
  expect(() => phone.evaluate('new Intl.NumberFormat().format(1n)')).toThrow('BigInt');
});
