export type SaleObstacle = 'no_fee' | 'too_much' | 'too_much_with_fee';

/** Returns why an amount cannot be sold. All amounts are in the smallest unit. */
export function findSaleObstacle({
  units,
  balance,
  feeWei,
  hasCoinsForFee,
  isCoin,
}: {
  units: bigint;
  balance?: bigint;
  feeWei: bigint;
  hasCoinsForFee: boolean;
  isCoin: boolean;
}): SaleObstacle | undefined {
  if (balance === undefined || units === 0n) return undefined;
  if (units > balance) return 'too_much';
  if (isCoin) return units + feeWei > balance ? 'too_much_with_fee' : undefined;
  return hasCoinsForFee ? undefined : 'no_fee';
}

/** A share of the balance. For a native coin, 100% leaves enough for the network fee. */
export function getShare(
  percent: number,
  { balance = 0n, feeWei, isCoin }: { balance?: bigint; feeWei: bigint; isCoin: boolean },
) {
  if (isCoin && percent === 100) return balance > feeWei ? balance - feeWei : 0n;
  return (balance * BigInt(percent)) / 100n;
}

/** Shortens a typed amount to the decimals of the token, because it may have been typed for another one. */
export function fitAmount(text: string, decimals: number): string {
  const [whole = '', fraction] = text.split('.');
  if (fraction === undefined || fraction.length <= decimals) return text;
  return decimals > 0 ? `${whole}.${fraction.slice(0, decimals)}` : whole;
}
