import type { BrowserCommand } from 'vitest/node';
import { WAIT_MS } from './timeouts.ts';

declare module 'vitest/browser' {
  interface BrowserCommands {
    pressInFrame(): Promise<void>;
  }
}

/**
 * Presses the first button of the page in the only frame with an address, which can have another origin. The click does
 * not come from a key: if a key leads away from the page before it is released, the browser never confirms it, and the
 * test would wait forever.
 */
export const pressInFrame: BrowserCommand<[]> = ({ iframe }) =>
  iframe
    .frameLocator('iframe[src]')
    .getByRole('button')
    .first()
    .dispatchEvent('click', undefined, { timeout: WAIT_MS });
