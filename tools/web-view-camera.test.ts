/*
 * Checks the mended source as text only: the dialog has to come before the grant.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { expect, it } from 'vitest';

const { CLIENT, askForCamera } = createRequire(import.meta.url)('./web-view-camera.cjs');

it('mends the library that is installed, once: no page gets the camera unasked', () => {
  const mended = askForCamera(readFileSync(CLIENT, 'utf8'));
  // Without the handler `asks` is empty, `indexOf` gives -1, and the next check fails.
  const [, asks = ''] = mended.split('void onPermissionRequest(');
  expect(asks.indexOf('AlertDialog')).toBeGreaterThan(0);
  expect(asks.indexOf('AlertDialog')).toBeLessThan(asks.indexOf('request.grant('));
  expect(askForCamera(mended)).toBe(mended);
  expect(() => askForCamera('another version')).toThrow();
});
