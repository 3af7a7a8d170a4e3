import { AppLogger } from '~/util/logger';
import { EngineHolder } from './holder';
import type { EngineContext } from './types';

/** One line for each client that holds data of one wallet, in the order in which they forget it. */
const RESETS: ((context: EngineContext) => unknown)[] = [
  ({ AssetsController }) => AssetsController.resetState(),
  ({ TransactionController }) => TransactionController.clearState(),
  ({ LoggingController }) => LoggingController.clear(),
];

/** Clears what belongs to the old wallet before another takes its place. One that fails does not keep the others from it. */
export async function resetState(): Promise<void> {
  const { context } = EngineHolder;
  for (const reset of RESETS) {
    try {
      await reset(context);
    } catch (error) {
      AppLogger.error(error, 'Part of the old wallet could not be cleared');
    }
  }
}
