import { commands } from 'vitest/browser';

/**
 * The URL of the local back ends for this page's screen tests. Each page has its own and runs its tests one after the
 * other, so a test can switch scenarios. It must switch them back at its end. Tests on Node start their own back ends.
 */
export const worldUrl = await commands.startWorld();
