import { TransactionPayStrategy } from '../constants';
import type { PayStrategy } from '../types';
import { AcrossStrategy } from './across/AcrossStrategy';
import { FiatStrategy } from './fiat/FiatStrategy';
import { RelayStrategy } from './relay/RelayStrategy';
import { ServerStrategy } from './server/ServerStrategy';

/** One entry for each way to pay. Flags choose among them and set their order. */
export const STRATEGIES: Partial<Record<TransactionPayStrategy, () => PayStrategy>> = {
  [TransactionPayStrategy.Across]: () => new AcrossStrategy(),
  [TransactionPayStrategy.Fiat]: () => new FiatStrategy(),
  [TransactionPayStrategy.Relay]: () => new RelayStrategy(),
  [TransactionPayStrategy.Server]: () => new ServerStrategy(),
};
