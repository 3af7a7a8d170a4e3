import { decodeTokenTransfer, encodeTokenTransfer } from '@nembra/network-controller';
import { fromTokenMinimalUnitString, type Hex, toTokenMinimalUnit } from '@nembra/primitives';
import { USDC_DECIMALS } from '../constants/hyperLiquidConfig';
import type { DecimalText } from '../types/records';

/** Encodes a USDC transfer call. */
export function encodeUsdcTransfer({ recipient, amount }: { recipient: Hex; amount: DecimalText }): Hex {
  return encodeTokenTransfer(recipient, toTokenMinimalUnit(amount, USDC_DECIMALS));
}

/** The recipient and amount of a USDC transfer call. Undefined for any other call. */
export function decodeUsdcTransfer(data: string | undefined): { recipient: Hex; amount: DecimalText } | undefined {
  const transfer = decodeTokenTransfer(data);
  return transfer && { ...transfer, amount: fromTokenMinimalUnitString(transfer.amount.toString(), USDC_DECIMALS) };
}
