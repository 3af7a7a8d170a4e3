import { type Hex, QuantitySchema } from '@nembra/primitives';
import * as v from 'valibot';
import { encodeEventTopics, erc20Abi, pad } from 'viem';
import type { CardNode } from './node';

const LogSchema = v.object({
  data: v.custom<Hex>((value) => /^0x[\da-f]{64}$/i.test(String(value))),
  blockNumber: QuantitySchema,
  logIndex: QuantitySchema,
});

export type ApprovalLog = { token: Hex; value: bigint };

/** What an owner has let some spenders take of some tokens, the oldest approval first. */
export async function getApprovalLogs(
  node: CardNode,
  { owner, tokens, spenders }: { owner: Hex; tokens: readonly Hex[]; spenders: readonly Hex[] },
): Promise<ApprovalLog[]> {
  const [approval] = encodeEventTopics({ abi: erc20Abi, eventName: 'Approval' });
  const toTopic = (address: Hex) => pad(address.toLowerCase() as Hex, { size: 32 });
  const lists = await Promise.all(
    tokens.map(async (token) => {
      const topics = [approval, toTopic(owner), spenders.map(toTopic)];
      const filter = { address: token, fromBlock: '0x0', toBlock: 'latest', topics };
      return v.parse(v.array(LogSchema), await node('eth_getLogs', [filter])).map((log) => ({ token, ...log }));
    }),
  );
  return lists
    .flat()
    .sort(
      (left, right) =>
        Number(left.blockNumber) - Number(right.blockNumber) || Number(left.logIndex) - Number(right.logIndex),
    )
    .map(({ token, data }) => ({ token, value: BigInt(data) }));
}
