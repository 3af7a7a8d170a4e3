/*
 * Holds the wallet's own English wording and turns it into `say`, which other modules call with a
 * key. Names in braces are slots, for which the caller passes values under the same names.
 */
import { defineTexts } from '@nembra/chain-moxel';

/**
 * Keys and slot names are shared with the callers, so renaming one here means changing its calls
 * too. For example, `describeResource` takes asset names from `energy`, `bandwidth` and `staked`.
 */
export const say = defineTexts({
  en: {
    energy: 'Energy',
    bandwidth: 'Bandwidth',
    staked: 'Staked TRX',
    opensAccount: "Opens the recipient's account",
    shortWithOpening: 'The recipient has no account yet. Opening it costs {costs}, which leaves {balance} to send.',
    toYourself: 'This is the account that the money would come from.',
    toToken: 'This is the address of the token itself. What is sent there is lost.',
    wouldFail: 'The Tron network says that this transaction would fail.',
    refused: 'The Tron network refused this transaction.',
    expired: 'This took too long, and the network no longer accepts it. Nothing was sent. Try again.',
    contract: 'Contract',
    allowance: 'May take from you',
    unlimited: 'As much {symbol} as you have, at any time',
    upTo: 'Up to {amount}, at any time',
    nothing: 'Nothing any more',
    feeLimit: 'Fee at most',
    callsContract: 'It calls a contract, which may do something else than it seems.',
    hasMore: 'It has parts that this wallet does not know.',
    unknownKind: 'This kind of transaction is not known to this wallet.',
    oldTokens: 'It also sends tokens that this wallet does not know.',
    handsOver: 'It changes who controls your account. Whoever asks for this could take everything.',
  },
});
