import { type Hex, QuantitySchema } from '@nembra/primitives';
import * as v from 'valibot';
import { encodeEventTopics, erc20Abi, formatUnits, pad, toHex } from 'viem';
import { type CardNode, NodeRefusal } from './node';

const LogSchema = v.object({
  data: v.custom<Hex>((value) => /^0x[\da-f]{64}$/i.test(String(value))),
  blockNumber: QuantitySchema,
  logIndex: QuantitySchema,
});

export type ApprovalLog = { token: Hex; value: bigint };

/** The search ranges in blocks, tried in order: many nodes refuse to search a whole chain. */
const DEPTHS = [Infinity, 1_000_000, 100_000, 9_999];

/**
 * The allowances that an owner gave some spenders for some tokens, oldest first. If the node limits its search, older
 * ones are missing.
 */
export async function getApprovalLogs(
  node: CardNode,
  { owner, tokens, spenders }: { owner: Hex; tokens: readonly Hex[]; spenders: readonly Hex[] },
): Promise<ApprovalLog[]> {
  const [approval] = encodeEventTopics({ abi: erc20Abi, eventName: 'Approval' });
  const toTopic = (address: Hex) => pad(address.toLowerCase() as Hex, { size: 32 });
  const newest = Number(v.parse(QuantitySchema, await node('eth_blockNumber', [])));
  const search = async (token: Hex, [depth = 0, ...shorter]: readonly number[]): Promise<unknown> => {
    const topics = [approval, toTopic(owner), spenders.map(toTopic)];
    const fromBlock = toHex(Math.max(0, newest - depth));
    try {
      return await node('eth_getLogs', [{ address: token, fromBlock, toBlock: 'latest', topics }]);
    } catch (error) {
      const isTooFar = error instanceof NodeRefusal && shorter.length > 0 && newest > (shorter[0] ?? 0);
      if (!isTooFar) throw error;
      return search(token, shorter);
    }
  };
  const lists = await Promise.all(
    tokens.map(async (token) =>
      v.parse(v.array(LogSchema), await search(token, DEPTHS)).map((log) => ({ token, ...log })),
    ),
  );
  return lists
    .flat()
    .sort(
      (left, right) =>
        Number(left.blockNumber) - Number(right.blockNumber) || Number(left.logIndex) - Number(right.logIndex),
    )
    .map(({ token, data }) => ({ token, value: BigInt(data) }));
}

/** The allowance that an owner gave a spender last, in whole tokens. Purchases have not reduced it. */
export async function readApprovedAmount(
  node: CardNode,
  { owner, token, spender, decimals }: { owner: Hex; token: Hex; spender: Hex; decimals: number },
): Promise<string | undefined> {
  const last = (await getApprovalLogs(node, { owner, tokens: [token], spenders: [spender] })).at(-1);
  return last && formatUnits(last.value, decimals);
}
