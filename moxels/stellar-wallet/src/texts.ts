/*
 * Holds the wallet's English texts and builds `say` from them and their translations. Other code
 * asks for a text by its key, as readPlan does with `openTrust` or `closeTrust`, so a renamed key
 * has to change there too.
 */
import { defineTexts } from '@nembra/chain-moxel';
import { translations } from './translations';

/**
 * Names in braces, such as {least} or {symbol}, are places for values, so they have to keep their
 * spelling when a sentence is reworded. `openTrust` and `closeTrust` are labels, not whole
 * sentences: readPlan puts them beside a value made of symbol and issuer, so their wording has to
 * lead into it.
 */
export const en = {
  notOpen: 'This account is not open yet. It opens with the first payment of at least {least} that it receives.',
  opensRecipient: 'The recipient has no account yet. Send at least {least} to open one.',
  recipientNotOpen: 'The recipient has no account on Stellar yet, so it cannot receive {symbol}.',
  noTrustLine: 'The recipient has not activated {symbol}, so it cannot receive it.',
  noRoom: 'The recipient cannot take as much {symbol}.',
  numberedAddress:
    'Addresses that begin with M cannot be paid from here. Ask the recipient for the one that begins with G, and for its memo.',
  needsMemo: 'This recipient needs a memo to know whose money it is. Without one it could be lost.',
  memoTooLong: 'A memo has at most {longest} characters, and fewer with special ones.',
  noNumber: 'This memo is no number that the network knows. Send it as a text.',
  numberMemo: 'Memo (number)',
  toYourself: 'This is the account that the money would come from.',
  toIssuer: 'This account issued {symbol}. What is sent back to it ceases to exist.',
  refused: 'The Stellar network refused this transaction.',
  expired: 'This took too long, and the network no longer accepts it. Nothing was sent. Try again.',
  busy: 'Another payment from this account came first. Nothing was sent. Try again.',
  activate: 'Activate {symbol}',
  deactivate: 'Deactivate {symbol}',
  issuer: 'Issuer',
  reserve: 'Kept back while active',
  needReserve: 'You need {needed} more for what has to stay on the account.',
  stillHas: 'Send the {balance} that you have first. Then {symbol} can be deactivated.',
  isActive: '{symbol} is active already.',
  isInactive: '{symbol} is not active.',
  openTrust: 'Lets your account hold',
  closeTrust: 'Your account no longer holds',
  takesOver: 'It gives away your account, or all that is in it.',
  unknownPart: 'It does something that this wallet does not know.',
  otherAccount: 'It also acts for another account.',
};

/**
 * English goes in first and the translations second. A new text belongs in the table above, since
 * `say` is built from it once, when the module loads.
 */
export const say = defineTexts(en, translations);
