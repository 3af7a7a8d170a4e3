import type { PerpsOrderParams } from '@nembra/perps-controller';

// To show them beside the deposits that they wait for. The controller has its own, and places those.
const orders = new Map<string, PerpsOrderParams>();

export const noteOrderOfDeposit = (transactionId: string, order: PerpsOrderParams): void =>
  void orders.set(transactionId, order);
export const findOrderOfDeposit = (transactionId: string): PerpsOrderParams | undefined => orders.get(transactionId);
