import { findSignInNames } from '@nembra/primitives';
import { say } from './texts';
import { Refusal } from './types';

/** Fails for a text by which the site that asks could sign in somewhere else, in the user's name. */
export function checkMessage(text: string, asker: string): void {
  // An app on another device may bear any name, and that of another site as well.
  const host = URL.canParse(asker) ? new URL(asker).host.replace(/^www\./, '') : '';
  const isOther = (name: string) => {
    const named = name.replace(/^[a-z][a-z\d+.-]*:\/\//, '');
    return named !== host && !named.endsWith(`.${host}`);
  };
  const isForOther = host !== '' && findSignInNames(text).some(isOther);
  if (isForOther || isForRewards(text)) throw new Refusal('invalid', say('otherSite'));
}

/** It names no site, and is all that the rewards ask of an account's owner. */
const isForRewards = (text: string) => text.split('\n').some((line) => /^\s*rewards,[^,]*,\s*\d+\s*$/i.test(line));
