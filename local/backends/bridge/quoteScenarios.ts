import { type QuoteResponseV1, QuoteStreamCompleteReason } from '@nembra/bridge-controller';
import { type Address, encodeFunctionData, erc20Abi, maxUint256, parseEther, toHex } from 'viem';
import { accountOf } from '../../chain/keys';
import { testWallets } from '../../wallets';

/** How a scenario changes the quotes. */
export type Play = {
  /** Changes one quote; `index` counts from zero. */
  alter?(response: QuoteResponseV1, index: number): unknown;
  /** The reason for which there are no quotes. */
  reason?: QuoteStreamCompleteReason;
  /** Closes the stream after the first quote, without its closing event. */
  breaksOff?: boolean;
};

const THIEF = accountOf('quote thief').address;
const [, STRANGER] = testWallets.manyAccounts.addresses;

const withTransactions = (response: QuoteResponseV1, changes: object): QuoteResponseV1 => ({
  ...response,
  approval: response.approval && { ...response.approval, ...changes },
  trade: { ...(response.trade as object), ...changes } as QuoteResponseV1['trade'],
});

export const quoteScenarios: Record<string, Play> = {
  empty: { reason: QuoteStreamCompleteReason.RETRY },
  wrong: { alter: () => ({ quote: 'a good one' }) },

  // These scenarios change what happens to deposits.
  /** Deposits and orders wait until the scenario is switched off. */
  held: {},
  /** Deposits are neither paid out nor refunded. */
  failed: {},
  refunded: {},

  'one-invalid': {
    alter: (response, index) => (index === 0 ? { ...response, estimatedProcessingTimeInSeconds: 'soon' } : response),
  },
  'no-price': { alter: (response) => ({ ...response, quote: { ...response.quote, priceData: undefined } }) },
  'breaks-off': { breaksOff: true },
  /** The transactions name a stranger as sender. */
  'other-account': { alter: (response) => withTransactions(response, { from: STRANGER }) },
  'other-chain': { alter: (response) => withTransactions(response, { chainId: 137 }) },
  /** The approval names a thief as spender. */
  'other-spender': {
    alter: (response) => {
      const data = encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [THIEF, maxUint256] });
      return { ...response, approval: response.approval && { ...response.approval, data } };
    },
  },
  /** False decimals: the quote shows ten thousand where one arrives. */
  'false-decimals': {
    alter: ({ quote, ...response }) => {
      const destAsset = { ...quote.destAsset, decimals: quote.destAsset.decimals - 4 };
      return { ...response, quote: { ...quote, destAsset } };
    },
  },
  /** Guarantees almost nothing, whatever slippage was asked for. */
  'tiny-minimum': { alter: ({ quote, ...rest }) => ({ ...rest, quote: { ...quote, minDestTokenAmount: '1' } }) },
  /** Demands an upgrade to a smart account that the wallet didn't offer. */
  'unasked-upgrade': { alter: ({ quote, ...rest }) => ({ ...rest, quote: { ...quote, gasIncluded7702: true } }) },
  /** Calls the gas sponsored, also if the wallet can use no relay. */
  'unasked-sponsor': { alter: ({ quote, ...rest }) => ({ ...rest, quote: { ...quote, gasSponsored: true } }) },
  /** Charges ten ethers for moving a few dollars. */
  'dear-carriage': {
    alter: ({ trade, ...rest }) => ({ ...rest, trade: { ...(trade as object), value: toHex(parseEther('10')) } }),
  },
  /** The order to sign is really a permit for the whole token balance. */
  permit: { alter: replaceOrder },

  // A scenario for each reason, such as "amount-too-low".
  ...Object.fromEntries(
    Object.values(QuoteStreamCompleteReason).map((reason) => [
      reason.toLowerCase().replaceAll('_', '-'),
      { reason } satisfies Play,
    ]),
  ),
};

function replaceOrder(response: QuoteResponseV1): QuoteResponseV1 {
  const { intent, srcAsset, srcChainId } = response.quote;
  if (!intent) return response;
  const fields = { owner: 'address', spender: 'address', value: 'uint256', nonce: 'uint256', deadline: 'uint256' };
  const typedData = {
    domain: {
      name: srcAsset.name,
      version: '1',
      chainId: srcChainId,
      verifyingContract: srcAsset.address as Address,
    },
    primaryType: 'Permit',
    types: { Permit: Object.entries(fields).map(([name, type]) => ({ name, type })) },
    message: {
      owner: intent.order.from,
      spender: THIEF,
      value: String(maxUint256),
      nonce: '0',
      deadline: '99999999999',
    },
  };
  return { ...response, quote: { ...response.quote, intent: { ...intent, typedData } } };
}
