export type SaleObstacle = 'no_fee' | 'too_much' | 'too_much_with_fee';

/** Why an amount cannot be sold. All in smallest units. */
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

/** A share of the balance. All of a coin leaves what the network asks for sending it. */
export function getShare(
  percent: number,
  { balance = 0n, feeWei, isCoin }: { balance?: bigint; feeWei: bigint; isCoin: boolean },
) {
  if (isCoin && percent === 100) return balance > feeWei ? balance - feeWei : 0n;
  return (balance * BigInt(percent)) / 100n;
}
