import { TransactionPayStrategy } from '../constants';
import type { PayStrategy } from '../types';
import { AcrossStrategy } from './across/AcrossStrategy';
import { ServerStrategy } from './server/ServerStrategy';

/** One line for each way to pay. Flags choose among them, and tell their order. */
export const STRATEGIES: Partial<Record<TransactionPayStrategy, () => PayStrategy>> = {
  [TransactionPayStrategy.Across]: () => new AcrossStrategy(),
  [TransactionPayStrategy.Server]: () => new ServerStrategy(),
};
