import { controlWorld } from 'local-world/control';
import decodeQR from 'qr/decode.js';
import type { Locator } from 'vitest/browser';
import { simulatedPhone } from '~/platform/simulated-phone';
import { worldUrl } from './worldUrl';

const control = controlWorld(worldUrl);

/**
 * Controls the simulated QR device: it scans codes from the app's screen, and the phone's camera sees the device's
 * codes.
 */
export const qrDevice = {
  async readAccounts(): Promise<string[]> {
    return (await control.run('qr-device', 'showAccounts', {})) as string[];
  },

  /** Scans the animated QR code until the device has the whole request. */
  async lookAt(code: Locator): Promise<void> {
    for (let look = 0; look < 200; look += 1) {
      const text = await readPicture(code);
      if (text && (await control.run('qr-device', 'see', { codes: [text] }))) return;
    }
    throw new Error('The device could not read the code');
  },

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
    // The picture was taken between two codes.
    return undefined;
  }
}
