import { useTokenAmount } from '../../amounts/TransferProvider';
import { getBlockaidModalAmount } from './texts';

/** What a thief would get, with its unit; nothing when that cannot be put in a figure. */
export function useAmountAtRisk(reason: string): string | null {
  const transfer = useTokenAmount();
  const amount = transfer?.amountText && `${transfer.amountText} ${transfer.asset.displayName}`;
  return getBlockaidModalAmount(reason, amount);
}
