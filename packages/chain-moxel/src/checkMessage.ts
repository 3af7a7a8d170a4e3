import { findSignInNames } from '@nembra/primitives';
import { say } from './texts';
import { Refusal } from './types';

/**
 * Throws if the requesting site could use the signed text to sign in at another site in the user's name. If the text is
 * for a related domain, as some honest sites use, returns a warning for the user.
 */
export function checkMessage(text: string, asker: string): string | undefined {
  if (isForRewards(text)) throw new Refusal('invalid', say('otherSite'));
  // The name of an app on another device cannot be verified, so there is nothing to compare.
  const host = URL.canParse(asker) ? new URL(asker).host.replace(/^www\./, '') : '';
  if (host === '') return undefined;
  const names = findSignInNames(text).map((name) => name.replace(/^[a-z][a-z\d+.-]*:\/\/(www\.)?|^www\./, ''));
  const others = names.filter((name) => name !== host);
  if (!others.every((name) => isBelow(name, host) || isBelow(host, name))) {
    throw new Refusal('invalid', say('otherSite'));
  }
  return others[0] && say('relatedSite', { site: others[0] });
}

/** Other characters in the name could hide a foreign site. */
const isBelow = (host: string, other: string) =>
  other.includes('.') && /^[\w.:-]+$/.test(host) && host.endsWith(`.${other}`);

/** The rewards message names no site, and its signature alone signs the account in. */
const isForRewards = (text: string) => text.split('\n').some((line) => /^\s*rewards,[^,]*,\s*\d+\s*$/i.test(line));
