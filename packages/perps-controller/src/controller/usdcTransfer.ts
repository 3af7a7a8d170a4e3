import { fromTokenMinimalUnitString, type Hex, toTokenMinimalUnit } from '@nembra/primitives';
import { USDC_DECIMALS } from '../constants/hyperLiquidConfig';
import type { DecimalText } from '../types/records';

const TRANSFER = /^0xa9059cbb0{24}([0-9a-f]{40})([0-9a-f]{64})$/i;

/** Encodes a USDC transfer call. */
export function encodeUsdcTransfer({ recipient, amount }: { recipient: Hex; amount: DecimalText }): Hex {
  const units = toTokenMinimalUnit(amount, USDC_DECIMALS).toString(16).padStart(64, '0');
  return `0xa9059cbb${recipient.slice(2).toLowerCase().padStart(64, '0')}${units}`;
}

/** The recipient and amount of a USDC transfer call. Undefined for any other call. */
export function decodeUsdcTransfer(data: string | undefined): { recipient: Hex; amount: DecimalText } | undefined {
  const [, recipient, units] = TRANSFER.exec(data ?? '') ?? [];
  if (!recipient || !units) return undefined;
  return {
    recipient: `0x${recipient}`,
    amount: fromTokenMinimalUnitString(BigInt(`0x${units}`).toString(), USDC_DECIMALS),
  };
}
