import { hashOf } from './hashOf';

// White letters are readable on each of these colours.
const GROUNDS = ['#4f62d9', '#0f7f68', '#7648d6', '#2a5bd7', '#b9502f', '#a23b72', '#2b6f9e', '#556174'];

/** The first letter of a name and a background colour that depends only on the name. */
export function letterAvatar(name: string): { letter: string; ground: string } {
  const [letter = '?'] = Array.from(name.trim());
  return { letter, ground: GROUNDS[hashOf(name.trim()) % GROUNDS.length] ?? '' };
}
