import { afterEach, inject } from 'vitest';

// Reanimated and the phone runtime read this name before any module has run.
Object.assign(globalThis, { global: globalThis });

// The build settings are read when they are first imported, which is after this.
process.env.EXPO_PUBLIC_LOCAL_WORLD = inject('worldUrl');

// As on the app's own page, what is drawn fills the window.
const style = document.createElement('style');
style.textContent = 'html, body, body > div { height: 100%; margin: 0 } body > div { display: flex }';
document.head.append(style);

// A browser shows words that stand outside a Text; a phone does not.
const bareWords: string[] = [];
const logError = console.error;
console.error = (...parts: unknown[]) => {
  const words = /^Unexpected text node: (.*\S.*)\. A text node/s.exec(String(parts[0]))?.[1];
  if (words) bareWords.push(words);
  logError(...parts);
};
afterEach(() => {
  const found = bareWords.splice(0);
  if (found.length > 0) throw new Error(`Words outside a Text: ${[...new Set(found)].join(', ')}`);
});
