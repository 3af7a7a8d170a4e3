import type { BrowserCommand } from 'vitest/node';

declare module 'vitest/browser' {
  interface BrowserCommands {
    closeTabs(): Promise<void>;
  }
}

/** Closes what the page has opened over itself: behind another tab it is drawn once a second, and each press waits. */
export const closeTabs: BrowserCommand<[]> = async ({ context, page }) => {
  await Promise.all(context.pages().map((tab) => tab !== page && tab.close()));
};
