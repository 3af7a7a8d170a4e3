import type { ReactNode } from 'react';

// Greek, Hebrew to Arabic, Devanagari, kana, Chinese characters, Hangul.
const OTHER_SCRIPTS = /[\u0370-\u03ff\u0590-\u06ff\u0904-\u0939\u3041-\u30ff\u4e00-\u9fff\uac00-\ud7af]/;

/**
 * Whether a text is in a script that the app's fonts lack. With the app's fonts, its letters would lose their weight,
 * and Greek words would mix two fonts, since the app's fonts have a few Greek letters as mathematical signs.
 */
export function needsSystemFace(text: ReactNode): boolean {
  return Array.isArray(text) ? text.some(needsSystemFace) : typeof text === 'string' && OTHER_SCRIPTS.test(text);
}
