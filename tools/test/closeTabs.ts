import type { BrowserCommand } from 'vitest/node';

declare module 'vitest/browser' {
  interface BrowserCommands {
    closeTabs(): Promise<void>;
  }
}

/**
 * Closes the tabs that the page has opened. Behind another tab the browser draws it once a second, and each press
 * waits.
 */
export const closeTabs: BrowserCommand<[]> = async ({ context, page }) => {
  await Promise.all(context.pages().map((tab) => tab !== page && tab.close()));
};
