import type { Locator, Page } from 'playwright-core';
import decodeQR from 'qr/decode.js';

/** Reads the QR code in a picture on the screen. */
export async function readCode(page: Page, picture: Locator): Promise<string> {
  const png = (await picture.screenshot({ scale: 'css' })).toString('base64');
  const { data, ...size } = await page.evaluate(async (text) => {
    const bytes = Uint8Array.from(atob(text), (byte) => byte.charCodeAt(0));
    const bitmap = await createImageBitmap(new Blob([bytes]));
    const { width, height } = bitmap;
    const canvas = new OffscreenCanvas(width, height).getContext('2d')!;
    canvas.drawImage(bitmap, 0, 0);
    return { width, height, data: canvas.getImageData(0, 0, width, height).data.join() };
  }, png);
  return decodeQR({ ...size, data: Uint8Array.from(data.split(','), Number) });
}
