import { findSignInNames } from '@nembra/primitives';
import { say } from './texts';
import { Refusal } from './types';

/**
 * Fails for a text by which the site that asks could sign in at a stranger's, in the user's name. Of one that signs in
 * elsewhere under the same domain, as honest sites do, it gives what the user has to know.
 */
export function checkMessage(text: string, asker: string): string | undefined {
  if (isForRewards(text)) throw new Refusal('invalid', say('otherSite'));
  // An app on another device may bear any name, and that of another site as well.
  const host = URL.canParse(asker) ? new URL(asker).host.replace(/^www\./, '') : '';
  if (host === '') return undefined;
  const names = findSignInNames(text).map((name) => name.replace(/^[a-z][a-z\d+.-]*:\/\/(www\.)?|^www\./, ''));
  const others = names.filter((name) => name !== host);
  if (!others.every((name) => isBelow(name, host) || isBelow(host, name))) {
    throw new Refusal('invalid', say('otherSite'));
  }
  return others[0] && say('relatedSite', { site: others[0] });
}

/** A name with anything else before it could hide a stranger's. */
const isBelow = (host: string, other: string) =>
  other.includes('.') && /^[\w.:-]+$/.test(host) && host.endsWith(`.${other}`);

/** It names no site, and is all that the rewards ask of an account's owner. */
const isForRewards = (text: string) => text.split('\n').some((line) => /^\s*rewards,[^,]*,\s*\d+\s*$/i.test(line));
