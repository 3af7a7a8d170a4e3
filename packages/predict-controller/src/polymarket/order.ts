/*
 * Builds, signs and submits orders for Polymarket's exchange contracts. A preview becomes an
 * unsigned order, which is signed as EIP-712 typed data, put into the venue's JSON format and
 * posted. The same field tables drive the typed data and the hand-built hashes, so these agree
 * with each other. Once signed, the fields in the order table must not change, or the signature no
 * longer matches.
 */
import { correctedNow } from '@nembra/controller-host';
import { type Hex, isObject, tryParseJson } from '@nembra/primitives';
import { encodeAbiParameters, hashTypedData, keccak256, stringToHex } from 'viem';
import { SignatureType, UtilsSide } from '../constants';
import { type OrderPreview, Side } from '../types/account';
import type { PredictSigner, PredictTypedData } from '../types/signer';
import { HASH_ZERO_BYTES32, POLYGON_MAINNET_CHAIN_ID } from './contracts';
import { DEPOSIT_WALLET_DOMAIN } from './depositWallet';
import { fetchWithTimeout } from './fetchWithTimeout';
import { getPolymarketEndpoints } from './platform';
import type { PolymarketProtocol } from './protocol';
import { getMinAmountReceivedWithSlippage, getTickSizeRoundConfig, roundOrderAmount, toBaseUnits } from './rounding';
import type { Permit2FeeAuthorization } from './safe';
import { drawSalt, signTypedData } from './signing';

const EXCHANGE_DOMAIN_NAME = 'Polymarket CTF Exchange';

/**
 * The sequence matters: it sets both the type text and the encoding, so moving, renaming or
 * retyping a field changes each order hash. `expiration` is absent, which means that it is sent
 * but not signed.
 */
const ORDER_FIELDS = [
  { name: 'salt', type: 'uint256' },
  { name: 'maker', type: 'address' },
  { name: 'signer', type: 'address' },
  { name: 'tokenId', type: 'uint256' },
  { name: 'makerAmount', type: 'uint256' },
  { name: 'takerAmount', type: 'uint256' },
  { name: 'side', type: 'uint8' },
  { name: 'signatureType', type: 'uint8' },
  { name: 'timestamp', type: 'uint256' },
  { name: 'metadata', type: 'bytes32' },
  { name: 'builder', type: 'bytes32' },
] as const;
const DOMAIN_FIELDS = [
  { name: 'name', type: 'string' },
  { name: 'version', type: 'string' },
  { name: 'chainId', type: 'uint256' },
  { name: 'verifyingContract', type: 'address' },
] as const;
/**
 * EIP-712 type text, with no space after the commas. It is hashed, and for deposit wallets also
 * appended to the signature as it stands.
 */
const ORDER_TYPE = `Order(${ORDER_FIELDS.map(({ name, type }) => `${type} ${name}`).join(',')})`;
const DOMAIN_TYPE = `EIP712Domain(${DOMAIN_FIELDS.map(({ name, type }) => `${type} ${name}`).join(',')})`;

/** Amounts are in millionths. */
export type UnsignedProtocolOrder = {
  /** Below 2^53: the venue takes it as a JSON number. */
  salt: number;
  maker: Hex;
  /**
   * For POLY_1271 this is the wallet contract that verifies the signature, not the key that makes
   * it.
   */
  signer: Hex;
  tokenId: string;
  makerAmount: string;
  takerAmount: string;
  expiration: string;
  /** In seconds. */
  timestamp: string;
  metadata: Hex;
  builder: Hex;
  side: UtilsSide;
  signatureType: SignatureType;
};

export const getProtocolOrderTypes = () => ({ EIP712Domain: DOMAIN_FIELDS, Order: ORDER_FIELDS });

/** In basis points. Always zero: the fee is charged on top, and is not part of the order. */
export const getPreviewFeeRateBpsForProtocol = (): string => '0';

/** The least that the order accepts in return. */
export function getTakerAmountWithSlippage(preview: OrderPreview): string {
  const { roundConfig } = getTickSizeRoundConfig({ tickSize: preview.tickSize });
  // Rounds to the decimals that the tick size allows before converting to base units; the other
  // way round, the decimals would apply to millionths.
  return toBaseUnits(
    roundOrderAmount({ amount: getMinAmountReceivedWithSlippage(preview), decimals: roundConfig.amount }),
  );
}

export function buildProtocolUnsignedOrder({
  protocol,
  preview,
  makerAddress,
  signerAddress,
  signatureType = SignatureType.POLY_GNOSIS_SAFE,
  nowInSeconds = Math.floor(correctedNow() / 1000),
}: {
  protocol: PolymarketProtocol;
  preview: OrderPreview;
  makerAddress: Hex;
  signerAddress: Hex;
  signatureType?: SignatureType;
  nowInSeconds?: number;
}): UnsignedProtocolOrder {
  // Drawn anew on each call, so building twice from one preview gives two orders with different
  // hashes.
  const salt = drawSalt();
  const makerAmount = toBaseUnits(preview.maxAmountSpent);
  const takerAmount = getTakerAmountWithSlippage(preview);
  const builder = protocol.order.getBuilderCode();
  // Stops before anything is signed, since the builder code is one of the signed fields.
  if (!builder) throw new Error('Missing Polymarket CLOB v2 builder code');
  return {
    salt,
    maker: makerAddress,
    signer: signerAddress,
    tokenId: preview.outcomeTokenId,
    makerAmount,
    takerAmount,
    expiration: '0',
    timestamp: String(nowInSeconds),
    metadata: protocol.order.metadata,
    builder,
    side: preview.side === Side.BUY ? UtilsSide.BUY : UtilsSide.SELL,
    signatureType,
  };
}

type Exchange = { protocol: PolymarketProtocol; verifyingContract: Hex; chainId?: number };

/**
 * The domain ties a signature to one contract, chain and version, so the hash and the signature of
 * an order must be given the same exchange.
 */
const getDomain = ({ protocol, verifyingContract, chainId = POLYGON_MAINNET_CHAIN_ID }: Exchange) => ({
  name: EXCHANGE_DOMAIN_NAME,
  version: protocol.order.domainVersion,
  chainId,
  verifyingContract,
});

export function getProtocolOrderTypedData({
  order,
  ...exchange
}: Exchange & { order: UnsignedProtocolOrder }): PredictTypedData {
  return {
    domain: getDomain(exchange),
    types: getProtocolOrderTypes(),
    primaryType: 'Order',
    message: Object.fromEntries(ORDER_FIELDS.map(({ name }) => [name, order[name]])),
  };
}

/** The hash by which the venue identifies the order. */
export function getProtocolOrderHash(request: Exchange & { order: UnsignedProtocolOrder }): Hex {
  // The domain type is left out here because viem derives it from the fields of `domain`.
  const { types, ...typedData } = getProtocolOrderTypedData(request);
  return hashTypedData({ ...typedData, types: { Order: types.Order } } as Parameters<typeof hashTypedData>[0]);
}

/**
 * The EIP-712 hash of the domain, built by hand because the wallet signature carries it as a
 * separate piece. Strings enter as their hashes, the other values as they are.
 */
export function getProtocolAppDomainSeparator(exchange: Exchange): Hex {
  const { name, version, chainId, verifyingContract } = getDomain(exchange);
  return keccak256(
    encodeAbiParameters(
      ['bytes32', 'bytes32', 'bytes32', 'uint256', 'address'].map((type) => ({ type })),
      [hashText(DOMAIN_TYPE), hashText(name), hashText(version), BigInt(chainId), verifyingContract],
    ),
  );
}

/**
 * The struct hash of the order alone, without the domain, unlike getProtocolOrderHash.
 */
export function getProtocolOrderContentsHash(order: Partial<UnsignedProtocolOrder>): Hex {
  if (!order.signer) throw new Error('Missing Polymarket CLOB order signer');
  // Compared with undefined, so a signature type of 0 is accepted.
  if (order.signatureType === undefined) throw new Error('Missing Polymarket CLOB order signature type');
  return keccak256(
    encodeAbiParameters(
      [{ type: 'bytes32' }, ...ORDER_FIELDS.map(({ type }) => ({ type }))],
      [
        hashText(ORDER_TYPE),
        ...ORDER_FIELDS.map(({ name, type }) => (type === 'uint256' ? BigInt(order[name]!) : order[name])),
      ],
    ),
  );
}

const hashText = (text: string) => keccak256(stringToHex(text));

/**
 * Other signature types sign the order directly. A deposit wallet is a contract, so for POLY_1271
 * the owner signs the order nested in the wallet's own domain, and the result carries what the
 * contract needs to rebuild that hash.
 */
export async function signProtocolOrder({
  signer,
  order,
  ...exchange
}: Exchange & { signer: PredictSigner; order: UnsignedProtocolOrder }): Promise<Hex> {
  const typedData = getProtocolOrderTypedData({ order, ...exchange });
  if (order.signatureType !== SignatureType.POLY_1271) return signTypedData(signer, typedData);
  if (!order.signer) throw new Error('Missing Polymarket deposit wallet signer');

  // The wallet's contract checks that the owner signed the readable order.
  const signature = await signTypedData(signer, {
    domain: typedData.domain,
    types: {
      ...typedData.types,
      TypedDataSign: [{ name: 'contents', type: 'Order' }, ...DOMAIN_FIELDS, { name: 'salt', type: 'bytes32' }],
    },
    primaryType: 'TypedDataSign',
    message: {
      contents: typedData.message,
      ...DEPOSIT_WALLET_DOMAIN,
      chainId: exchange.chainId ?? POLYGON_MAINNET_CHAIN_ID,
      verifyingContract: order.signer,
      salt: HASH_ZERO_BYTES32,
    },
  });
  // The sequence is fixed: signature, domain separator, contents hash, type text, then the length
  // of that text. Each piece loses its 0x prefix before joining.
  const pieces = [
    signature,
    getProtocolAppDomainSeparator(exchange),
    getProtocolOrderContentsHash(order),
    stringToHex(ORDER_TYPE),
  ].map((piece) => piece.slice(2));
  // The length takes two bytes, so that the text can be located from the end. ORDER_TYPE has 186
  // characters, which gives 00ba.
  return `0x${pieces.join('')}${ORDER_TYPE.length.toString(16).padStart(4, '0')}`;
}

/** An order in the venue's format. `owner` is the API key. */
export type ClobOrder = ReturnType<typeof buildClobOrder>;

export function buildClobOrder({
  order,
  signature,
  owner,
  orderType,
}: {
  order: UnsignedProtocolOrder;
  signature: Hex;
  owner: string;
  orderType: string;
}) {
  return {
    deferExec: false,
    postOnly: false,
    order: { ...order, side: order.side === UtilsSide.BUY ? Side.BUY : Side.SELL, signature },
    owner,
    orderType,
  };
}

export type ClobSubmitResult =
  | { success: true; response: Record<string, unknown> }
  /** `isUnknown` is set when the order may have been accepted. */
  | { success: false; error: string; isUnknown?: boolean; isRateLimited?: boolean };

/** Never rejects. */
export async function submitProtocolClobOrder({
  protocol,
  headers,
  clobOrder,
  feeAuthorization,
  executor,
  allowancesTx,
}: {
  protocol: PolymarketProtocol;
  headers: Record<string, string>;
  clobOrder: ClobOrder;
  feeAuthorization?: Permit2FeeAuthorization;
  executor?: Hex;
  allowancesTx?: { to: Hex; data: Hex };
}): Promise<ClobSubmitResult> {
  // Some gateways drop headers with underscores in their names.
  const dashed = Object.entries(headers).map(([name, value]) => [name.replaceAll('_', '-'), value]);
  try {
    const { ok, status, statusText, text } = await fetchWithTimeout(`${getPolymarketEndpoints().CLOB_RELAYER}/order`, {
      method: 'POST',
      headers: {
        ...headers,
        ...Object.fromEntries(dashed),
        'Content-Type': 'application/json',
        'X-Clob-Version': protocol.transport.clobVersionHeader,
      },
      body: JSON.stringify({
        ...clobOrder,
        ...(feeAuthorization && { feeAuthorization }),
        ...(executor && { executor }),
        ...(allowancesTx && { allowancesTx }),
      }),
    });
    // Answered before the body is read, with a fixed message and no `isUnknown`.
    if (status === 403) return { success: false, error: 'You are unable to access this provider.' };
    const body = tryParseJson(text);
    const response = isObject(body) ? body : undefined;
    // Success needs an ok status and a JSON object. A missing `success` field passes; an explicit
    // false does not.
    if (ok && response && response.success !== false) return { success: true, response };
    const message = response?.errorMsg;
    // A 400 with an errorMsg is a definite refusal and sets neither flag. A 502 sets `isUnknown`,
    // as does a 200 whose body is not a JSON object, and a 429 with a JSON object sets just
    // `isRateLimited`.
    return {
      success: false,
      error: typeof message === 'string' && message ? message : statusText || `Status ${status}`,
      // A gateway's error says nothing about the venue behind it.
      ...((status >= 500 || !response) && { isUnknown: true }),
      ...(status === 429 && { isRateLimited: true }),
    };
  } catch (error) {
    const reason = error instanceof Error ? error.message : 'Unknown error';
    // A timeout or lost connection can come after the venue has received the order, so the outcome
    // is reported as unknown.
    return { success: false, error: `Failed to submit CLOB order: ${reason}`, isUnknown: true };
  }
}
