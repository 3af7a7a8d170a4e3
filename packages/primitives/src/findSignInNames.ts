import { INVISIBLE_SIGNS } from './bounds';

/** The part of the sign-in sentence that even a careless site would require. */
const HEART_OF_SENTENCE = 'wants you to sign in with your';

/**
 * Finds the sites at which a text might sign in, even if it is malformed, since a site's parser may be less strict
 * than this one. The whole text before the sentence in its line counts as the name, so that a second name cannot be
 * hidden there.
 */
export function findSignInNames(text: string): string[] {
  const names = text.split('\n').flatMap((line) => {
    const plain = line.replace(/\s/g, ' ').replace(INVISIBLE_SIGNS, '').replace(/ +/g, ' ').toLowerCase();
    const end = plain.lastIndexOf(HEART_OF_SENTENCE);
    return end === -1 ? [] : plain.slice(0, end).trim();
  });
  return [...new Set(names)];
}
