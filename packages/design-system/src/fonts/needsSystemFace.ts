import type { ReactNode } from 'react';

// Greek, Hebrew to Arabic, Devanagari, kana, Chinese characters, Hangul.
const OTHER_SCRIPTS = /[\u0370-\u03ff\u0590-\u06ff\u0904-\u0939\u3041-\u30ff\u4e00-\u9fff\uac00-\ud7af]/;

/**
 * Whether a text is in a script that the app's faces lack. Left to them, its letters would lose their weight, and Greek
 * would be mixed with the few signs of mathematics that they have, among them a capital omega for the small one.
 */
export function needsSystemFace(text: ReactNode): boolean {
  return Array.isArray(text) ? text.some(needsSystemFace) : typeof text === 'string' && OTHER_SCRIPTS.test(text);
}
