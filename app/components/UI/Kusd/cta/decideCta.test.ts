/*
 * Feeds the buy and get decisions with the same inputs and checks which of them, if either, is
 * shown. Each row of the table overrides a few fields of a base wallet that holds convertible
 * tokens on 0x1 and sees several networks.
 */
import { describe, expect, it } from 'vitest';
import { type CtaInputs, decideBuyCta, decideGetCta } from './decideCta';

const wallet: CtaInputs = {
  isCtaEnabled: true,
  isGeoEligible: true,
  isEmptyWallet: false,
  isPopularNetworks: true,
  selectedChainId: null,
  buyableChainIds: ['0x1'],
  kusdChainIds: [],
  convertibleChainIds: ['0x1'],
};
/**
 * Both fields change together, as a wallet without holdings has nothing to convert.
 */
const empty = { isEmptyWallet: true, convertibleChainIds: [] };
/**
 * Limits the list to a single chain, which makes the decision look at that chain alone.
 */
const on = (selectedChainId: `0x${string}`) => ({ isPopularNetworks: false, selectedChainId });

describe('the offer of kUSD in the token list', () => {
  it.each<[string, Partial<CtaInputs>, 'buy' | 'get' | null, string | null]>([
    ['an empty wallet buys it', empty, 'buy', null],
    ['also on the one chain that is shown', { ...empty, ...on('0x1') }, 'buy', '0x1'],
    ['but not on a chain where nobody sells it', { ...empty, ...on('0x8f') }, null, null],
    ['nor where no chain is shown', { ...empty, isPopularNetworks: false }, null, null],
    ['a wallet with stablecoins turns them into it', {}, 'get', null],
    ['on their chain', on('0x1'), 'get', '0x1'],
    ['and not on another', on('0xe708'), null, null],
    ['whoever has it already is not asked', { kusdChainIds: ['0x8f'] }, null, null],
    ['except on the chain that is shown', { kusdChainIds: ['0x8f'], ...on('0x1') }, 'get', '0x1'],
    ['without tokens to turn there is no way', { convertibleChainIds: [] }, null, null],
    ['a blocked country has none', { isGeoEligible: false }, null, null],
    ['the switch turns both off', { isCtaEnabled: false, ...empty }, null, null],
  ])('%s', (_, inputs, variant, selectedChainId) => {
    const decisions = [decideBuyCta({ ...wallet, ...inputs }), decideGetCta({ ...wallet, ...inputs })];
    // At most one decision can be shown, since buying requires an empty wallet and getting
    // requires the opposite. The order of the two therefore does not affect the result.
    const shown = decisions.find(({ shouldShowCta }) => shouldShowCta);
    expect(shown?.variant ?? null).toBe(variant);
    expect(shown?.selectedChainId ?? null).toBe(selectedChainId);
    // The network icon goes with a selected chain: "0x1" expects true, and null expects false,
    // also when nothing is shown.
    expect(shown?.showNetworkIcon ?? false).toBe(selectedChainId !== null);
  });
});
