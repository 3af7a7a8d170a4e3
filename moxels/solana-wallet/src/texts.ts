/*
 * Holds the English wording for payments, warnings and approvals on Solana, and joins it with the
 * translations into one function that the other modules call with a key.
 */
import { defineTexts } from '@nembra/chain-moxel';
import { translations } from './translations';

/**
 * A name in braces is filled by the caller under the same name: `letSpend` and `anyAmount` get a
 * `symbol` from the approval plan. Whoever renames a key or such a name has to change its callers
 * too.
 */
export const en = {
  leaveRent: 'Leave at least {rent} on the account, or send all of {most}.',
  newAccount: 'A new account has to get at least {rent}.',
  tokenAddress: 'This is the address of a token, not of a person. Ask for the wallet address.',
  notTheirs: 'What is sent to this address in this token would go to somebody else. Ask for another address.',
  needForFee: 'You need {needed} for the network fee and what has to stay on the account.',
  opensAccount: 'Opens their account',
  deposit: 'Refundable deposit',
  refused: 'The Solana network refused this transaction.',
  wouldFail: 'This transaction would fail now. Whoever gets your signature could make it work later.',
  handsOver: 'It hands your account over.',
  handsTokensOver: 'It hands one of your token accounts over.',
  changesOther: 'It takes something else of yours, such as staked coins.',
  neverExpires: 'Whoever gets your signature can use it at any later time.',
  letsSpend: 'It lets somebody else spend your tokens.',
  letsClose: 'It lets somebody else close your token account.',
  notAMessage: 'This is a transaction in the form of a message. It is not signed.',
  letSpend: 'Let your card spend {symbol}',
  token: 'Token',
  spender: 'May take from you',
  atMost: 'At most',
  anyAmount: 'As much {symbol} as you have, at any time',
  noLonger: 'May take no more',
};

/**
 * Callers use the result as a plain string. Warnings about a transaction are even compared as
 * text, so that the same one appears once.
 */
export const say = defineTexts(en, translations);
