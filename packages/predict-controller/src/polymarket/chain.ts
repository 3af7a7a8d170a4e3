/*
 * Encodes token calls for Polygon and reads token balances, approvals, contract code and the
 * newest block through the platform's node. A contract read encodes its call with viem, sends it
 * through callPolygon, and has parseNumericRpcResult turn the answer into a bigint or throw. The
 * encode functions build call data and send nothing; whoever holds the result has to submit it. No
 * state is kept between calls, so two reads in a row may see different blocks.
 */
import { type Hex, QuantitySchema } from '@nembra/primitives';
import * as v from 'valibot';
import { encodeFunctionData, erc20Abi, formatUnits, maxInt256, parseAbi } from 'viem';
import { COLLATERAL_TOKEN_DECIMALS } from '../constants';
import { getContractConfig, POLYGON_MAINNET_CHAIN_ID } from './contracts';
import { getPolymarketPlatform } from './platform';

export const ERC1155_ABI = parseAbi([
  'function balanceOf(address account, uint256 id) view returns (uint256)',
  'function isApprovedForAll(address owner, address operator) view returns (bool)',
  'function setApprovalForAll(address operator, bool approved)',
  'function safeTransferFrom(address from, address to, uint256 id, uint256 amount, bytes data)',
]);

/**
 * BigInt takes whole numbers as text, so '1500000' works and '1.5' throws.
 */
export const encodeApprove = ({ spender, amount }: { spender: Hex; amount: bigint | string }): Hex =>
  encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [spender, BigInt(amount)] });
/**
 * The approval covers all token ids of the owner at once; `approved: false` withdraws it.
 */
export const encodeErc1155Approve = ({ spender, approved }: { spender: Hex; approved: boolean }): Hex =>
  encodeFunctionData({ abi: ERC1155_ABI, functionName: 'setApprovalForAll', args: [spender, approved] });
/**
 * Token ids are 256-bit numbers, so they travel as text and become a bigint here; a Number would
 * lose digits. The '0x' passes no extra data to the receiver.
 */
export const encodeErc1155Transfer = ({ from, to, tokenId, amount }: SharesToMove): Hex =>
  encodeFunctionData({
    abi: ERC1155_ABI,
    functionName: 'safeTransferFrom',
    args: [from, to, BigInt(tokenId), amount, '0x'],
  });
export const encodeErc20Transfer = ({ to, value }: { to: Hex; value: bigint | string }): Hex =>
  encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [to, BigInt(value)] });

type SharesToMove = { from: Hex; to: Hex; tokenId: string; amount: bigint };
type Read = { tokenAddress: Hex; owner: Hex };

export async function getAllowance({ tokenAddress, owner, spender }: Read & { spender: Hex }): Promise<bigint> {
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'allowance', args: [owner, spender] });
  return parseNumericRpcResult(await callPolygon(tokenAddress, data));
}

/**
 * A boolean comes back as a number in one 32-byte word, so any value but zero means approved.
 */
export async function getIsApprovedForAll({ tokenAddress, owner, operator }: Read & { operator: Hex }) {
  const data = encodeFunctionData({ abi: ERC1155_ABI, functionName: 'isApprovedForAll', args: [owner, operator] });
  return parseNumericRpcResult(await callPolygon(tokenAddress, data)) !== 0n;
}

/** In the token's smallest unit. */
export async function getRawBalance({ address, tokenAddress }: { address: Hex; tokenAddress: Hex }): Promise<bigint> {
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'balanceOf', args: [address] });
  return parseNumericRpcResult(await callPolygon(tokenAddress, data));
}

/** In dollars. */
export async function getBalance(request: { address: Hex; tokenAddress: Hex }): Promise<number> {
  // The division into dollars comes last, so code that needs exact amounts should use
  // getRawBalance.
  return toDollars(await getRawBalance(request));
}

/** Shares of one outcome, in millionths. */
export async function getOutcomeTokenBalance({ owner, tokenId }: { owner: Hex; tokenId: string }): Promise<bigint> {
  const data = encodeFunctionData({ abi: ERC1155_ABI, functionName: 'balanceOf', args: [owner, BigInt(tokenId)] });
  // The outcome tokens live in one contract, so the token id alone tells which outcome is counted.
  const { conditionalTokens } = getContractConfig(POLYGON_MAINNET_CHAIN_ID);
  return parseNumericRpcResult(await callPolygon(conditionalTokens, data));
}

/**
 * An address without code answers '0x', of length 2, which gives false; '0x60' gives true. A
 * wallet whose address is known but which is not deployed yet therefore counts as no contract.
 */
export async function isSmartContractAddress(address: Hex): Promise<boolean> {
  const code = await getPolymarketPlatform().askPolygon('eth_getCode', [address, 'latest']);
  if (typeof code !== 'string' || !code.startsWith('0x'))
    throw new Error('The node’s answer to eth_getCode makes no sense');
  return code.length > 2;
}

/**
 * `number` stays hex, ready to be passed back to the node as a block bound, while `timestamp`
 * becomes a Number for arithmetic with seconds.
 */
const BlockSchema = v.object({ number: QuantitySchema, timestamp: v.pipe(QuantitySchema, v.transform(Number)) });

/** `timestamp` is in seconds. The chain compares deadlines with it. */
export async function readNewestBlock(): Promise<{ number: Hex; timestamp: number }> {
  // The `false` asks for transaction hashes instead of full transactions, which keeps the answer
  // small.
  const block = v.safeParse(
    BlockSchema,
    await getPolymarketPlatform().askPolygon('eth_getBlockByNumber', ['latest', false]),
  );
  if (!block.success) throw new Error('The node’s answer to eth_getBlockByNumber makes no sense');
  return block.output;
}

/**
 * The result is unknown on purpose: callers have to check it before use, as the reads above do
 * with parseNumericRpcResult.
 */
export const callPolygon = (to: Hex, data: Hex): Promise<unknown> =>
  getPolymarketPlatform().askPolygon('eth_call', [{ to, data }, 'latest']);

/** Throws for an empty or malformed answer, which must not count as zero. */
export function parseNumericRpcResult(result: unknown): bigint {
  // One to 64 hex digits are at most one 32-byte word. '0x', the answer of an address without
  // code, fails here, and so does an answer of several words.
  if (typeof result !== 'string' || !/^0x[\da-f]{1,64}$/i.test(result)) {
    throw new Error('The node’s answer to eth_call makes no sense');
  }
  return BigInt(result);
}

/**
 * With six decimals, 1_500_000n becomes '1.5' and then 1.5. Very large amounts lose their last
 * digits in the Number.
 */
export const toDollars = (raw: bigint): number => Number(formatUnits(raw, COLLATERAL_TOKEN_DECIMALS));

/** The six approvals that let the venue trade for an address. */
export function getAllowanceCalls({ address }: { address: Hex }) {
  const { collateral, conditionalTokens, exchange, negRiskExchange, negRiskAdapter } =
    getContractConfig(POLYGON_MAINNET_CHAIN_ID);
  const spenders = [exchange, negRiskExchange, negRiskAdapter];
  const shared = { chainId: POLYGON_MAINNET_CHAIN_ID, from: address, value: '0x0' } as const;
  // Three ERC-20 approvals of the collateral come first, then three ERC-1155 approvals of the
  // outcome shares, for the same spenders in the same order.
  return [
    ...spenders.map((spender) => ({ ...shared, to: collateral, data: encodeApprove({ spender, amount: maxInt256 }) })),
    ...spenders.map((spender) => ({
      ...shared,
      to: conditionalTokens,
      data: encodeErc1155Approve({ spender, approved: true }),
    })),
  ];
}
