/*
 * Reads token balances and allowances from a chain over JSON-RPC. findNode picks a working node
 * from a list of URLs, and the read functions take that node as an argument, so it must be found
 * first. Their contract reads go through callContract, which rejects an empty answer before
 * anything is decoded. readErc20AllowanceAndBalance asks one token directly, while scanTokens asks
 * a scanner contract about many tokens at once.
 */
import { fetchJson, HttpError } from '@nembra/controller-host';
import { type Hex, isHex, isRecord } from '@nembra/primitives';
import { decodeFunctionResult, encodeFunctionData, erc20Abi, formatUnits } from 'viem';

const TIMEOUT_MS = 10_000;

/** Sends a JSON-RPC request to one node of a chain. */
export type CardNode = (method: string, params: unknown[]) => Promise<unknown>;

/** The node answered, but refused the request. */
export class NodeRefusal extends Error {
  override readonly name = 'NodeRefusal';
}

const connect =
  (url: string): CardNode =>
  async (method, params) => {
    const answer = await fetchJson(url, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ jsonrpc: '2.0', id: 1, method, params }),
      timeoutMs: TIMEOUT_MS,
    }).catch((error) => {
      // An HTTP status below 500 counts as a refusal. Server errors and other failures are passed
      // on unchanged, so a caller can tell the two apart by class.
      throw error instanceof HttpError && error.httpStatus < 500
        ? new NodeRefusal(`The node refused ${method}`)
        : error;
    });
    // A JSON-RPC error comes without a result, even with HTTP status 200, so it ends here as a
    // refusal. A null result is passed on.
    if (!isRecord(answer) || answer.result === undefined) throw new NodeRefusal(`The node did not answer ${method}`);
    return answer.result;
  };

/** The first node that returns its newest block. */
export async function findNode(urls: readonly string[]): Promise<CardNode> {
  let failure: unknown = new Error('No node is known for this network');
  // URLs are tried one at a time in the given order, without empty ones and repeats. If none
  // works, the last failure is thrown; the initial error is seen only when there was no URL to
  // try.
  for (const url of new Set(urls.filter(Boolean))) {
    const node = connect(url);
    try {
      await node('eth_blockNumber', []);
      return node;
    } catch (error) {
      failure = error;
    }
  }
  throw failure;
}

/**
 * A call to an address that has no contract code returns '0x', so a wrong address or network
 * throws here.
 */
export async function callContract(node: CardNode, to: string, data: Hex): Promise<Hex> {
  const result = await node('eth_call', [{ to, data }, 'latest']);
  // An empty answer is not a zero.
  if (!isHex(result) || result === '0x') throw new Error('The contract did not answer');
  return result;
}

/** An owner's balance of a token and a spender's allowance, as decimal strings in whole tokens. */
export async function readErc20AllowanceAndBalance(
  node: CardNode,
  { token, owner, spender, decimals }: { token: string; owner: Hex; spender: Hex; decimals: number },
): Promise<{ balance: string; allowance: string; spendableBalance: string }> {
  // Both functions return a single uint256, so the raw hex answer can be read as one number
  // without the ABI decoder.
  const read = async (functionName: 'balanceOf' | 'allowance', args: readonly Hex[]) => {
    const request = { abi: erc20Abi, functionName, args } as Parameters<typeof encodeFunctionData>[0];
    return BigInt(await callContract(node, token, encodeFunctionData(request)));
  };
  // If either read fails the whole call fails, so a balance is not returned without its allowance.
  // The spendable part is the lower of the two: a balance of 50 with an allowance of 20 gives 20.
  const [balance, allowance] = await Promise.all([read('balanceOf', [owner]), read('allowance', [owner, spender])]);
  return {
    balance: formatUnits(balance, decimals),
    allowance: formatUnits(allowance, decimals),
    spendableBalance: formatUnits(lowerOf(balance, allowance), decimals),
  };
}

/** Approves a spender for a value in the token's smallest unit. */
export const encodeErc20ApproveCalldata = (spender: Hex, value: bigint): Hex =>
  encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [spender, value] });

const tokensInput = { name: 'tokens', type: 'address[]' } as const;
const ownerInput = { name: 'owner', type: 'address' } as const;
/**
 * Both results keep the order of the tokens asked for, and the inner allowance list that of the
 * spenders. The names and types here determine the encoded call, so they must match the deployed
 * contract.
 */
const BALANCE_SCANNER_ABI = [
  {
    type: 'function',
    name: 'spendersAllowancesForTokens',
    stateMutability: 'view',
    inputs: [ownerInput, tokensInput, { name: 'spenders', type: 'address[][]' }],
    outputs: [
      {
        name: 'allowances',
        type: 'tuple[][]',
        components: [
          { name: 'success', type: 'bool' },
          { name: 'allowance', type: 'uint256' },
        ],
      },
    ],
  },
  {
    type: 'function',
    name: 'tokensBalance',
    stateMutability: 'view',
    inputs: [ownerInput, tokensInput],
    outputs: [
      {
        name: 'balances',
        type: 'tuple[]',
        components: [
          { name: 'success', type: 'bool' },
          { name: 'data', type: 'bytes' },
        ],
      },
    ],
  },
] as const;

/**
 * Both amounts are in the token's smallest unit, and allowances follow the order of the spenders
 * passed in.
 */
export type ScannedToken = { address: Hex; allowances: bigint[]; balance: bigint };

/** Reads the balances of many tokens and the allowances of all spenders in two requests. */
export async function scanTokens(
  node: CardNode,
  {
    scanner,
    owner,
    tokens,
    spenders,
  }: { scanner: string; owner: Hex; tokens: readonly Hex[]; spenders: readonly Hex[] },
): Promise<ScannedToken[]> {
  // With no tokens there is nothing to ask, so both requests are saved.
  if (tokens.length === 0) return [];
  const abi = BALANCE_SCANNER_ABI;
  // The contract takes one spender list for each token, so the same list is repeated: two tokens
  // and three spenders make two rows of three.
  const [allowances, balances] = await Promise.all([
    callContract(
      node,
      scanner,
      encodeFunctionData({
        abi,
        functionName: 'spendersAllowancesForTokens',
        args: [owner, tokens, tokens.map(() => spenders)],
      }),
    ).then((data) => decodeFunctionResult({ abi, functionName: 'spendersAllowancesForTokens', data })),
    callContract(node, scanner, encodeFunctionData({ abi, functionName: 'tokensBalance', args: [owner, tokens] })).then(
      (data) => decodeFunctionResult({ abi, functionName: 'tokensBalance', data }),
    ),
  ]);
  return tokens.map((address, index) => {
    // A uint256 is 32 bytes, which is 64 hex digits plus '0x', hence the length of 66. A failed
    // read or data of another length gives a balance of 0n, so zero here can also mean that the
    // balance is unknown.
    const { success, data } = balances[index] ?? { success: false, data: '0x' };
    return {
      address,
      allowances: spenders.map((_, place) => allowances[index]?.[place]?.allowance ?? 0n),
      balance: success && data.length === 66 ? BigInt(data) : 0n,
    };
  });
}

/** `Math.min` for bigint. */
export function lowerOf(left: bigint, right: bigint): bigint {
  // Math.min throws on bigint values, and converting them to numbers could round large token
  // amounts.
  if (left < right) return left;
  return right;
}
