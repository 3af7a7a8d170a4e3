/*
 * Checks a quote's intent order against the quote itself and the account, then builds the data to
 * be signed. The checks run in sequence, and the first one that fails throws a QuoteMismatchError
 * naming the offending path. The digest is computed last, over the rebuilt data, so it matches
 * what the caller gets back in typedData.
 */
import { INTENT_ORDER_TYPES, type Intent, QuoteMismatchError, type QuoteResponse } from '@nembra/bridge-controller';
import { correctedNow } from '@nembra/controller-host';
import { type Hex, isEqualJson, isSameAddress, isSameHex } from '@nembra/primitives';
import { hashTypedData } from 'viem';

const LONGEST_ORDER_SECONDS = 24 * 60 * 60;
/**
 * The order of these entries is part of the EIP-712 domain type, so reordering them changes the
 * digest. A domain with a field outside this list, such as a salt, is refused.
 */
const DOMAIN_TYPES = [
  { name: 'name', type: 'string' },
  { name: 'version', type: 'string' },
  { name: 'chainId', type: 'uint256' },
  { name: 'verifyingContract', type: 'address' },
] as const;

export type CheckedOrder = {
  /** The order's EIP-712 digest. */
  id: Hex;
  /**
   * The rebuilt data that id was computed from, while order below is passed on as it was received.
   */
  typedData: Record<string, unknown>;
  order: Intent['order'];
  protocol: string;
  settlementContract: Hex;
  validTo: number;
};

type Terms = {
  accountAddress: string;
  isAllowedContract(chainId: string, address: string): boolean;
};

/**
 * Rebuilds the order from the checked values, so that nothing else in the server's typed data is signed. A permit in it
 * could hand over all of a token.
 */
export function readIntentOrder(
  quoteResponse: QuoteResponse,
  { accountAddress, isAllowedContract }: Terms,
): CheckedOrder {
  const { quote, destWalletAddress = accountAddress } = quoteResponse;
  const { intent, srcAsset, destAsset, srcChainId, destChainId } = quote;
  // The explicit type is needed for TypeScript to treat this as an assertion, which narrows intent
  // for the destructuring below.
  const expect: (isMet: unknown, path: string) => asserts isMet = (isMet, path) => {
    if (!isMet) throw new QuoteMismatchError(`quote.intent.${path}`);
  };
  expect(intent, 'order');
  const { order, protocol, typedData } = intent;
  const { domain, message, primaryType, types } = typedData;
  const settlementContract = domain.verifyingContract as Hex;

  expect(primaryType === 'Order' && isEqualJson(types.Order, INTENT_ORDER_TYPES.Order), 'typedData.types');
  expect(
    Object.keys(domain).every((key) => DOMAIN_TYPES.some(({ name }) => name === key)),
    'typedData.domain',
  );
  // The domain may carry the chain as text, so '1' matches 1. Source and destination must be the
  // same chain.
  expect(Number(domain.chainId) === srcChainId && srcChainId === destChainId, 'typedData.domain.chainId');
  expect(
    typeof settlementContract === 'string' && isAllowedContract(String(srcChainId), settlementContract),
    'typedData.domain.verifyingContract',
  );
  expect(!intent.settlementContract || isSameHex(intent.settlementContract, settlementContract), 'settlementContract');

  // validTo counts seconds, so the clock's milliseconds are divided by 1000 before the two are
  // compared.
  const validTo = Number(order.validTo);
  const now = correctedNow() / 1000;
  expect(isSameAddress(order.sellToken, srcAsset.address), 'order.sellToken');
  expect(isSameAddress(order.buyToken, destAsset.address), 'order.buyToken');
  expect(isSameAddress(order.receiver ?? accountAddress, destWalletAddress), 'order.receiver');
  expect(!order.from || isSameAddress(order.from, accountAddress), 'order.from');
  expect(order.kind === 'sell' && !order.partiallyFillable, 'order.kind');
  expect(Number.isSafeInteger(validTo) && validTo > now && validTo < now + LONGEST_ORDER_SECONDS, 'order.validTo');
  // An amount missing from the order is taken from the quote. The fee comes on top of the sold
  // amount: with a srcTokenAmount of 1000 and a fee of 10, sellAmount can be 990 at most.
  const sellAmount = BigInt(order.sellAmount ?? quote.srcTokenAmount);
  const buyAmount = BigInt(order.buyAmount ?? quote.minDestTokenAmount);
  expect(sellAmount > 0n && sellAmount + BigInt(order.feeAmount) <= BigInt(quote.srcTokenAmount), 'order.sellAmount');
  expect(buyAmount > 0n && buyAmount >= BigInt(quote.minDestTokenAmount), 'order.buyAmount');

  const signed = {
    sellToken: order.sellToken,
    buyToken: order.buyToken,
    receiver: order.receiver ?? accountAddress,
    sellAmount: sellAmount.toString(),
    buyAmount: buyAmount.toString(),
    validTo,
    appData: order.appDataHash,
    feeAmount: order.feeAmount,
    kind: order.kind,
    partiallyFillable: order.partiallyFillable,
  };
  // Comparing as lower-case text lets 5 match '5' and ignores the letter case of addresses.
  const isSame = ([key, value]: [string, unknown]) =>
    String(message[key]).toLowerCase() === String(value).toLowerCase();
  expect(Object.entries(signed).every(isSame), 'typedData.message');

  // The domain type lists just the fields that are present, because the type itself is hashed too.
  const checked = {
    types: { EIP712Domain: DOMAIN_TYPES.filter(({ name }) => domain[name] !== undefined), ...INTENT_ORDER_TYPES },
    primaryType: 'Order',
    domain: { ...domain, chainId: srcChainId },
    message: signed,
  };
  const id = hashTypedData(checked as unknown as Parameters<typeof hashTypedData>[0]);
  return { id, typedData: checked, order, protocol, settlementContract, validTo };
}
