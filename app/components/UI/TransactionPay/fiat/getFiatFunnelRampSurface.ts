import { TransactionType } from '@nembra/transaction-controller';
import { RAMP_SURFACE } from '~/components/UI/Ramp';

/** The feature for which purchase events are tracked. Undefined if they are not. */
export const getFiatFunnelRampSurface = (type: TransactionType | undefined): string | undefined =>
  type === TransactionType.moneyAccountDeposit ? RAMP_SURFACE.MONEY_ACCOUNT : undefined;

/** The feature for which something is bought. */
export function getRampSurface(type: TransactionType | undefined): string {
  if (type === TransactionType.perpsDeposit) return RAMP_SURFACE.PERPS;
  return type === TransactionType.predictDeposit ? RAMP_SURFACE.PREDICTION : RAMP_SURFACE.MONEY_ACCOUNT;
}
