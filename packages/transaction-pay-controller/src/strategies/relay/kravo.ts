import { createModuleLogger } from '@nembra/controller-host';
import { encodeAddress } from '@nembra/network-controller';
import { type Hex, isHex, readAmount } from '@nembra/primitives';
import * as v from 'valibot';
import { CHAIN_ID_MONAD } from '../../constants';
import type { TransactionPayControllerMessenger } from '../../types';
import { projectLogger } from '../../utils/log';
import { rpcRequest } from '../../utils/rpc';
import { getKusdAddress } from '../../utils/tokens';

const log = createModuleLogger(projectLogger, 'kravo');

export const TRANSFER_EVENT_TOPIC = '0xddf252ad1be2c89b69c2b068fc378daa952ba7f163c4a11628f55a4df523b3ef';

const LogsSchema = v.array(
  v.object({ data: v.string(), transactionHash: v.custom<Hex>((value) => isHex(value) && value.length === 66) }),
);

/**
 * The newest transfer out of the money account that covers the amount: it shows that the vault collected the money by
 * itself.
 */
export async function findRecentKravoVaultDeposit({
  fromBlock,
  messenger,
  moneyAccountAddress,
  sourceAmountRaw,
}: {
  fromBlock: Hex;
  messenger: TransactionPayControllerMessenger;
  moneyAccountAddress: Hex;
  sourceAmountRaw: string;
}): Promise<Hex | undefined> {
  const topics = [TRANSFER_EVENT_TOPIC, padAddress(moneyAccountAddress), null];
  const answer = await rpcRequest({
    messenger,
    chainId: CHAIN_ID_MONAD,
    method: 'eth_getLogs',
    params: [{ address: getKusdAddress(messenger, CHAIN_ID_MONAD), fromBlock, toBlock: 'latest', topics }],
  });
  const logs = v.parse(LogsSchema, answer);
  log('KRAVO scan: kUSD Transfer logs found', { count: logs.length, fromBlock, moneyAccountAddress });
  const requiredAmount = BigInt(sourceAmountRaw);
  for (const { data, transactionHash: txHash } of logs.reverse()) {
    const transferAmount = readAmount(data) ?? 0n;
    if (transferAmount >= requiredAmount) {
      log('KRAVO scan: match found', { moneyAccountAddress, sourceAmountRaw, transferAmount, txHash });
      return txHash;
    }
    log('KRAVO scan: skipping log — transfer amount below required', { requiredAmount, transferAmount, txHash });
  }
  log('KRAVO scan: no match found', { fromBlock, moneyAccountAddress });
  return undefined;
}

export const padAddress = (address: Hex): Hex => `0x${encodeAddress(address)}`;
