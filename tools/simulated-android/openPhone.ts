import { startLocalWorld } from 'local-world';
import { expect, inject, onTestFinished } from 'vitest';
import { type AndroidBundle, readAndroidBundle } from './AndroidBundle';
import { KeyStore } from './KeyStore';
import { SimulatedAndroid } from './SimulatedAndroid';
import { SimulatedNetwork } from './SimulatedNetwork';

/** The time until a new screen has slid in and takes presses. */
const GLANCE_MS = 1500;

let bundle: AndroidBundle;

/** A person with one phone, on which the app can be killed and started again. */
export async function openPhone(files: Record<string, string> = {}) {
  const world = await startLocalWorld({});
  onTestFinished(() => world.stop());
  bundle ??= readAndroidBundle(inject('androidFolder'));
  const network = new SimulatedNetwork(world.url);
  const keyStore = new KeyStore();
  let phone = new SimulatedAndroid(bundle, files, { network, keyStore });
  return {
    network,
    world,
    readFile: (name: string) => JSON.parse(files[name] ?? expect.fail(`There is no file ${name}`)),
    async press(...testIDs: string[]): Promise<void> {
      for (const testID of testIDs) {
        await phone.waitFor(testID);
        await phone.pass(GLANCE_MS);
        phone.views.press(testID);
      }
    },
    async type(testID: string, text: string): Promise<void> {
      await phone.waitFor(testID);
      await phone.pass(GLANCE_MS);
      phone.views.type(testID, text);
    },
    load: <Exports>(file: string) => phone.load<Exports>(file),
    waitFor: (testID: string) => phone.waitFor(testID),
    pass: (ms: number) => phone.pass(ms),
    words: () => phone.views.words(),
    /** Kills the app, which loses everything that it has not written, and starts it again. */
    restart(): void {
      files = { ...files };
      phone = new SimulatedAndroid(bundle, files, { network, keyStore });
    },
  };
}
