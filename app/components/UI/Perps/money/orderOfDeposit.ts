import type { PerpsOrderParams } from '@nembra/perps-controller';

// Orders to show next to their deposits. The controller keeps and places its own copies.
const orders = new Map<string, PerpsOrderParams>();

export const noteOrderOfDeposit = (transactionId: string, order: PerpsOrderParams): void =>
  void orders.set(transactionId, order);
export const findOrderOfDeposit = (transactionId: string): PerpsOrderParams | undefined => orders.get(transactionId);
