import decodeQR, { type Image } from 'qr/decode.js';
import * as v from 'valibot';
import { type Backend, command, notFound, type Surroundings } from '../backend';
import { endpoints } from '../route';
import { drawDevice } from './drawDevice';
import { type QrDeviceMood, SimulatedQrDevice } from './SimulatedQrDevice';

const MOODS: Record<string, QrDeviceMood> = {
  normal: {},
  'key-for-each-account': { mode: 'account' },
  'another-phrase': { phrase: 'other' },
  'signs-with-another-phrase': { phrase: 'other', signsOther: true },
};

/** An air-gapped device without any connection. The test or the user transfers the QR codes. */
export function createQrDevice(world: Surroundings) {
  const device = new SimulatedQrDevice(() => MOODS[world.scenarioOf('qr-device')] ?? {});
  const tell = (codes?: string[]) => ({ body: { codes, screen: device.screen, isReady: device.isAsked } });
  const pages = endpoints({
    'GET /': drawDevice,
    'POST /accounts': () => tell(device.showAccounts()),
    'POST /sign': async () => tell(await device.sign()),
    'POST /look': ({ query, bytes }) => {
      const text = readPicture({ width: Number(query.width), height: Number(query.height), data: bytes });
      if (text) device.see(text);
      return tell();
    },
  });
  return {
    pages,
    scenarios: {
      normal: () => notFound,
      ...(Object.fromEntries(Object.keys(MOODS).map((name) => [name, () => notFound])) as Record<
        keyof typeof MOODS,
        () => typeof notFound
      >),
    },
    commands: {
      /** Returns the QR codes that export its accounts. */
      showAccounts: command({ input: v.object({}), run: () => device.showAccounts() }),
      /** Scans QR codes, in any order. Returns true once the request is complete. */
      see: command({
        input: v.object({ codes: v.array(v.string()) }),
        run: ({ codes }) => codes.some((code) => device.see(code)),
      }),
      /** Signs the request and returns the QR codes of the answer. */
      sign: command({ input: v.object({}), run: () => device.sign() }),
    },
    notes: () => ({ 'The QR device': world.originOf('qr-device'), 'The QR device shows': device.screen }),
  } satisfies Backend;
}

function readPicture(picture: Image): string | undefined {
  try {
    return decodeQR(picture);
  } catch {
    // The picture shows no code, or one that is just changing.
    return undefined;
  }
}
