import type { Hex } from '@nembra/primitives';
import { formatEther } from 'viem';
import type { TransactionControllerMessenger } from '../messenger';
import type { TransactionMeta } from '../types';
import { getBalance } from '../utils/network';

/** The balance in wei and in whole coins, as decimal strings. */
export type NativeBalance = { balanceRaw: string; balanceHuman: string };

export async function getNativeBalance(
  address: Hex,
  messenger: TransactionControllerMessenger,
  networkClientId: string,
): Promise<NativeBalance> {
  const balanceWei = BigInt(await getBalance({ messenger, networkClientId, address }));
  return { balanceRaw: balanceWei.toString(), balanceHuman: formatEther(balanceWei) };
}

/** Whether the sender can pay the highest possible fee. The amount that the transaction sends is not counted. */
export async function isNativeBalanceSufficientForGas(
  { txParams: { from, gas, maxFeePerGas, gasPrice } }: TransactionMeta,
  messenger: TransactionControllerMessenger,
  networkClientId: string,
): Promise<boolean> {
  const { balanceRaw } = await getNativeBalance(from, messenger, networkClientId);
  return BigInt(gas ?? '0x0') * BigInt(maxFeePerGas ?? gasPrice ?? '0x0') <= BigInt(balanceRaw);
}
