import type { AlertContent } from './types';

// The runtime's own alert does nothing in a browser.
export function showAlert({ title, message }: AlertContent): void {
  globalThis.alert?.([title, message].filter(Boolean).join('\n\n'));
}
