/*
 * Runs the bridge reducer on actions from the real action creators, and checks the package and
 * helper functions around it: hardware wallet progress, token suggestions, number formats and
 * quote sorting. State passes from one action to the next inside a test only. The tests share just
 * the two native tokens below, so their order doesn't matter.
 */
import {
  buildStartPayload,
  buildSteps,
  DEFAULT_BRIDGE_CONTROLLER_STATE,
  findStepIndexByKind,
  type QuoteResponse,
  reconcileStuckProgress,
  selectBridgeQuotes,
} from '@nembra/bridge-controller';
import { expect, it } from 'vitest';
import * as actions from '~/actions/bridge';
import {
  ARC_USDC_BRIDGE_TOKEN,
  formatMinimumReceived,
  getBridgeTokenMetadata,
  getCurrencySymbol,
  getNativeSourceToken,
  getSwapDestToken,
  isArcTokenUSDC,
} from '~/util/swaps';
import { bridgeReducer, initialBridgeState } from '.';

const ether = getNativeSourceToken('0x1');
const solana = getNativeSourceToken('solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp');

it('clears a recipient that does not exist on the new chain, and all inputs after a change of account', () => {
  // The order matters: the initial state has no target token, so setting the first one clears the
  // recipient. The address therefore has to come after the token.
  const filled = [
    actions.setDestToken(ether),
    actions.setDestAddress('0x12'),
    actions.setSourceAmountAsMax('1'),
    actions.setSlippageUserOverride('3'),
  ].reduce(bridgeReducer, initialBridgeState);
  expect(filled).toMatchObject({ destAddress: '0x12', isMaxSourceAmount: true, isSlippageUserOverride: true });
  // A hex chain id such as 0x2105 counts as eip155, the same kind as the ether token's chain, so
  // the recipient stays. The Solana token has another kind and clears it.
  expect(bridgeReducer(filled, actions.setDestToken({ ...ether, chainId: '0x2105' })).destAddress).toBe('0x12');
  expect(bridgeReducer(filled, actions.setDestToken(solana)).destAddress).toBeUndefined();
  // Equality with the whole initial state holds because the four actions above touched only fields
  // that the reset covers.
  expect(bridgeReducer(filled, actions.resetBridgeTokenInputs())).toEqual(initialBridgeState);
});

it('follows a hardware wallet through an approval and a trade', () => {
  const trade = { to: '0x02', from: '0x01', data: '0x' } as unknown as QuoteResponse['trade'];
  const approval = { ...(trade as object), to: '0x03' } as unknown as QuoteResponse['approval'];
  let state = bridgeReducer(
    initialBridgeState,
    actions.updateHardwareWalletsSwaps(buildStartPayload({ approval, trade })),
  );
  const { steps } = state.hardwareWalletsSwaps;
  expect(steps.map(({ kind, address }) => [kind, address])).toEqual([
    ['approval', '0x03'],
    ['transaction', '0x02'],
  ]);
  // The kind and the index disagree on purpose here: index 1 is the transaction, yet the approval
  // at index 0 is expected to become signed. The kind has to win, or the wrong step would be
  // marked.
  const signed = { type: 'signed', payload: { stepKind: 'approval', stepIndex: 1 } } as const;
  state = bridgeReducer(state, actions.updateHardwareWalletsSwaps(signed));
  expect(state.hardwareWalletsSwaps.steps.map(({ status }) => status)).toEqual(['signed', 'waiting']);
  // With the approval signed and the transaction still waiting, the proposed event completes the
  // transaction at index 1.
  expect(reconcileStuckProgress(state.hardwareWalletsSwaps.steps)).toEqual({
    action: 'dispatch',
    event: { type: 'signed', payload: { stepKind: 'transaction', stepIndex: 1 } },
  });
  // The variable still holds the list from before the signed event, in which no step is signed, so
  // a failure is proposed instead. This works only if the reducer builds new steps and leaves the
  // old ones unchanged.
  expect(reconcileStuckProgress(steps)).toMatchObject({ event: { type: 'transaction_failed' } });
  expect(findStepIndexByKind(state.hardwareWalletsSwaps.steps, 'approval', 0)).toBe(-1);
  // The total of 3 includes the fee transfer, which comes last and leaves two transactions before
  // it.
  expect(buildSteps(3, 's', 'r', 'send', 'f').map(({ kind }) => kind)).toEqual([
    'transaction',
    'transaction',
    'fee_transfer',
  ]);
});

it('adds a step when a hardware wallet signs an approval that the quote did not list', () => {
  const steps = [{ kind: 'transaction', symbol: 'USDT' }] as const;
  // These events carry no index, so the step has to be found by its kind alone.
  const tell = (type: 'signing' | 'signed', stepKind: 'approval' | 'transaction') =>
    actions.updateHardwareWalletsSwaps({ type, payload: { stepKind } });
  const state = [
    actions.updateHardwareWalletsSwaps({ type: 'start', payload: { totalSteps: 1, steps } }),
    tell('signing', 'approval'),
    tell('signed', 'approval'),
    tell('signing', 'transaction'),
  ].reduce(bridgeReducer, initialBridgeState);
  // The list has grown from one step to two. The approval stands before the transaction and has
  // taken over its symbol, and the later signing event still reaches the transaction, now at index
  // 1.
  expect(state.hardwareWalletsSwaps.steps).toEqual([
    { kind: 'approval', status: 'signed', symbol: 'USDT' },
    { kind: 'transaction', status: 'signing', symbol: 'USDT' },
  ]);
});

it('suggests the usual target token', () => {
  const dollar = getSwapDestToken('0x1');
  expect(dollar?.symbol).toBe('USDC');
  // Passing the usual target itself as the second argument gives ETH instead, so that a token
  // isn't suggested for itself. The address must match in lower case too.
  expect(getSwapDestToken('0x1', dollar?.address.toLowerCase())?.symbol).toBe('ETH');
  expect(getSwapDestToken('0x1', '0x77')).toBeUndefined();
  // The chain counts as well as the address: the same token is accepted on eip155:5042 and refused
  // on 0x1.
  expect(isArcTokenUSDC({ ...ARC_USDC_BRIDGE_TOKEN, chainId: 'eip155:5042' })).toBe(true);
  expect(isArcTokenUSDC({ ...ARC_USDC_BRIDGE_TOKEN, chainId: '0x1' })).toBe(false);
  expect(getBridgeTokenMetadata(`eip155:1/erc20:${dollar?.address}`)).toMatchObject({ symbol: 'USDC', decimals: 6 });
});

// The first two rows pin different rules. Below one, the ninth decimal is cut off, as rounding
// would give 0.12345679. Above one, eight significant digits remain and the last is rounded up
// from 1.12345678 to 1.1234568. Text that is no number becomes 0.
it.each([
  ['0.123456789', '0.12345678'],
  ['1.123456789', '1.1234568'],
  ['soon', '0'],
])('a minimum of %s is written as %s', (value, text) => {
  expect(formatMinimumReceived(value)).toBe(text);
});

it('writes the symbol of a currency, or its code', () => {
  // The franc has no symbol of its own here, so its code is returned in upper case.
  expect([getCurrencySymbol('usd'), getCurrencySymbol('eur'), getCurrencySymbol('chf')]).toEqual(['$', '€', 'CHF']);
});

it('sorts quotes by price, with unpriced ones last, unless the user has selected one', () => {
  const asset = {
    chainId: 1,
    address: ether.address,
    assetId: ether.assetId!,
    symbol: 'ETH',
    name: 'Ether',
    decimals: 18,
  };
  const dollar = { ...asset, address: '0x01', assetId: 'eip155:1/erc20:0x01' as const, symbol: 'USD', decimals: 6 };
  // The amounts belong together: 0.99 ether is swapped and 0.01 is the fee, which makes 1 ether,
  // the trade's value of 0xde0b6b3a7640000 wei. That is why sentAmount is 1 below.
  const quote = (requestId: string, destTokenAmount: string, priceImpact?: number) =>
    ({
      quote: {
        requestId,
        bridgeId: 'a',
        bridges: ['a'],
        srcChainId: 1,
        destChainId: 1,
        srcAsset: asset,
        destAsset: dollar,
        srcTokenAmount: '990000000000000000',
        destTokenAmount,
        minDestTokenAmount: destTokenAmount,
        feeData: { nembrabridge: { amount: '10000000000000000', asset } },
        steps: [],
        priceData: { priceImpact },
      },
      trade: { chainId: 1, from: '0x01', to: '0x02', value: '0xde0b6b3a7640000', data: '0x', gasLimit: 100_000 },
      feePerGasInDecGwei: '10',
      estimatedProcessingTimeInSeconds: 10,
    }) as unknown as QuoteResponse;
  // The worse quote comes first, so that the sorting has to move it. With 6 decimals the amounts
  // are 1900 and 1990 dollars.
  const quotes = [quote('worse', '1900000000', 0), quote('best', '1990000000')];
  const rates = {
    [asset.assetId]: { exchangeRate: '2000', usdExchangeRate: '2000' },
    [dollar.assetId]: { exchangeRate: '1', usdExchangeRate: '1' },
  };
  const state = { ...DEFAULT_BRIDGE_CONTROLLER_STATE, quotes, assetExchangeRates: rates };
  const { activeQuote, sortedQuotes } = selectBridgeQuotes(state, {});
  expect(sortedQuotes.map((entry) => entry.quote.requestId)).toEqual(['best', 'worse']);
  // At 2000 dollars per ether the gas costs 2 dollars. The return is 1990 - 2 = 1988, and the cost
  // is 2000 - 1988 = 12.
  expect(activeQuote).toMatchObject({
    original: quotes[1],
    sentAmount: { amount: '1', usd: '2000' },
    // 100,000 gas at 10 gwei are 0.001 ether.
    adjustedReturn: { usd: '1988' },
    cost: { usd: '12' },
    quote: {
      src: { normalizedAmount: '1', usd: '2000' },
      dest: { normalizedAmount: '1990', minAmountNormalized: '1990', usd: '1990' },
      feeData: {
        network: [{ amount: '1000000000000000', normalizedAmount: '0.001', usd: '2' }],
        relayer: [],
        txFee: [],
      },
    },
  });
  // An impact of zero must come out as '0' and not be lost like a missing one.
  expect(sortedQuotes.map((entry) => entry.quote.priceData.priceImpact.amount)).toEqual([undefined, '0']);
  // A request id is enough to select a quote, which then becomes active although it is second in
  // the list.
  const selectedQuote = { quote: { requestId: 'worse' } };
  expect(selectBridgeQuotes(state, { selectedQuote }).activeQuote?.quote.requestId).toBe('worse');
});
