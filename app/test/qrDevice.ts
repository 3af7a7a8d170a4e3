import { controlWorld } from 'local-world/control';
import decodeQR from 'qr/decode.js';
import type { Locator } from 'vitest/browser';
import { simulatedPhone } from '~/platform/simulated-phone';
import { worldUrl } from './worldUrl';

const control = controlWorld(worldUrl);

/** The played device and the hands that hold it: it sees what is drawn, and the phone sees what it shows. */
export const qrDevice = {
  async readAccounts(): Promise<string[]> {
    return (await control.run('qr-device', 'showAccounts', {})) as string[];
  },

  /** Looks at the moving code until the device knows what to sign. */
  async lookAt(code: Locator): Promise<void> {
    for (let look = 0; look < 200; look += 1) {
      const text = await readPicture(code);
      if (text && (await control.run('qr-device', 'see', { codes: [text] }))) return;
    }
    throw new Error('The device could not read the code');
  },

  /** The codes of its answer. */
  async sign(): Promise<string[]> {
    return (await control.run('qr-device', 'sign', {})) as string[];
  },
};

export function holdBeforeCamera(codes: readonly string[]): void {
  for (const codeInSight of codes) simulatedPhone.set({ codeInSight });
  simulatedPhone.set({ codeInSight: '' });
}

async function readPicture(code: Locator): Promise<string | undefined> {
  const base64 = await code.screenshot({ base64: true, save: false });
  const picture = await createImageBitmap(await (await fetch(`data:image/png;base64,${base64}`)).blob());
  const { width, height } = picture;
  const canvas = new OffscreenCanvas(width, height).getContext('2d')!;
  canvas.drawImage(picture, 0, 0);
  try {
    return decodeQR({ width, height, data: canvas.getImageData(0, 0, width, height).data });
  } catch {
    // A picture taken between two codes.
    return undefined;
  }
}
