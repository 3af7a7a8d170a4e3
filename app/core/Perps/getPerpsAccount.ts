import type { PerpsController } from '@nembra/perps-controller';
import { isEvmAccountType } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';

/** The controller of the running wallet. Nothing while none runs. */
export const getPerpsController = (): PerpsController | undefined =>
  EngineHolder.isRunning ? EngineHolder.context.PerpsController : undefined;

/** The address that trades: the first of the selected group that lives on Ethereum-type networks. */
export function getPerpsAddress(): string | undefined {
  if (!EngineHolder.isRunning) return undefined;
  try {
    const accounts = EngineHolder.context.AccountTreeController.getAccountsFromSelectedAccountGroup();
    return accounts.find(({ type }) => isEvmAccountType(type))?.address;
  } catch {
    // There is no group yet.
    return undefined;
  }
}
