import { afterEach, beforeEach, vi } from 'vitest';
import { commands, page } from 'vitest/browser';
import { cleanup } from 'vitest-browser-react';
import { PHONE_WINDOW } from './phoneWindow';
import { cancelLongTimers, printPageText, takeBareWords } from './preparePage';

// This file runs anew for each test file; what it imports runs once for a page.
const { resetApp } = await import('~/test/resetApp');

beforeEach(async () => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  await commands.closeTabs();
  await cleanup();
  // An earlier test may have made the window smaller or the text larger.
  await page.viewport(PHONE_WINDOW.width, PHONE_WINDOW.height);
  document.documentElement.style.fontSize = '';
  await resetApp();
  cancelLongTimers();
});

afterEach(({ task }) => {
  task.result?.errors?.forEach(printPageText);
  const found = takeBareWords();
  if (found.length > 0) throw new Error(`Words outside a Text: ${[...new Set(found)].join(', ')}`);
});
