import { INVISIBLE_SIGNS } from './bounds';

/** What is left of the sentence in every form that a careless site might still accept. */
const HEART_OF_SENTENCE = 'wants you to sign in with your';

/**
 * The name of every site at which a text might sign in, however malformed it is: that site's reader may be laxer than ours.
 * All that stands before the sentence in its line counts as the name, so that no second one can hide there.
 */
export function findSignInNames(text: string): string[] {
  const names = text.split('\n').flatMap((line) => {
    const plain = line.replace(/\s/g, ' ').replace(INVISIBLE_SIGNS, '').replace(/ +/g, ' ').toLowerCase();
    const end = plain.lastIndexOf(HEART_OF_SENTENCE);
    return end === -1 ? [] : plain.slice(0, end).trim();
  });
  return [...new Set(names)];
}
