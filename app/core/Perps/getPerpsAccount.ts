import type { PerpsController } from '@nembra/perps-controller';
import { isEvmAccountType } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';

/** The running wallet's controller. Undefined while the Engine is not running. */
export const getPerpsController = (): PerpsController | undefined =>
  EngineHolder.isRunning ? EngineHolder.context.PerpsController : undefined;

/** The trading address: the first EVM account of the selected group. */
export function getPerpsAddress(): string | undefined {
  if (!EngineHolder.isRunning) return undefined;
  try {
    const accounts = EngineHolder.context.AccountTreeController.getAccountsFromSelectedAccountGroup();
    return accounts.find(({ type }) => isEvmAccountType(type))?.address;
  } catch {
    // No account group exists yet.
    return undefined;
  }
}
