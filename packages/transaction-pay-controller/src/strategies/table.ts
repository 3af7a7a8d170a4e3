import type { TransactionPayStrategy } from '../constants';
import type { PayStrategy } from '../types';

/** One line for each way to pay. Flags choose among them, and tell their order. */
export const STRATEGIES: Partial<Record<TransactionPayStrategy, () => PayStrategy>> = {};
