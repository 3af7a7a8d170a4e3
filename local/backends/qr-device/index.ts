import * as v from 'valibot';
import { type Backend, command, notFound, type Surroundings } from '../backend';
import { PlayedQrDevice, type QrDeviceMood } from './PlayedQrDevice';

const MOODS: Record<string, QrDeviceMood> = {
  normal: {},
  'key-for-each-account': { mode: 'account' },
  'another-phrase': { phrase: 'other' },
  'signs-with-another-phrase': { phrase: 'other', signsOther: true },
};

/** An air-gapped device. It has no line to anybody: whoever plays its owner carries the codes. */
export function createQrDevice(world: Surroundings) {
  const device = new PlayedQrDevice(() => MOODS[world.scenarioOf('qr-device')] ?? {});
  return {
    scenarios: {
      normal: () => notFound,
      ...(Object.fromEntries(Object.keys(MOODS).map((name) => [name, () => notFound])) as Record<
        keyof typeof MOODS,
        () => typeof notFound
      >),
    },
    commands: {
      /** The codes by which a wallet gets to know its accounts. */
      showAccounts: command({ input: v.object({}), run: () => device.showAccounts() }),
      /** What its camera has read, in any order. True once it knows what to sign. */
      see: command({
        input: v.object({ codes: v.array(v.string()) }),
        run: ({ codes }) => codes.some((code) => device.see(code)),
      }),
      /** Signs, and shows the codes of the answer. */
      sign: command({ input: v.object({}), run: () => device.sign() }),
    },
    notes: () => ({ 'The QR device shows': device.screen }),
  } satisfies Backend;
}
