import { wordlist } from '@scure/bip39/wordlists/english';

const WORDS = new Set(wordlist);

/** The first sequence of at least this many words from the word list of recovery phrases. */
export function findPhrase(text: string, minWords: number): string | undefined {
  let run: RegExpExecArray[] = [];
  for (const word of text.matchAll(/[a-z]+/gi)) {
    if (WORDS.has(word[0].toLowerCase())) run.push(word);
    else if (run.length >= minWords) break;
    else run = [];
  }
  const last = run.at(-1);
  return last && run.length >= minWords ? text.slice(run[0]?.index, last.index + last[0].length) : undefined;
}
