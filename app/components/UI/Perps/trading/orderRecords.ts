import type { PerpsOrderParams } from '@nembra/perps-controller';
import { useSyncExternalStore } from 'react';

/** An order that the exchange has not answered yet, or that a deposit is made for. */
export type OrderRecord = {
  order: PerpsOrderParams;
  /** The account that ordered, see `readTrader`. */
  trader: string;
  /** What the user typed, see `readWish`. */
  wish?: string;
  /** The controller keeps and places its own copy of an order that waits for a deposit. */
  deposit?: { id: string; transactionId: string };
};

let records: readonly OrderRecord[] = [];
const listeners = new Set<() => void>();

/** Returns the function that removes the record. */
export function recordOrder(record: OrderRecord): () => void {
  change([...records, record]);
  return () => change(records.filter((one) => one !== record));
}

export const useOrderRecords = (): readonly OrderRecord[] => useSyncExternalStore(subscribe, () => records);

export const findOrderOfDeposit = (transactionId: string): PerpsOrderParams | undefined =>
  records.find(({ deposit }) => deposit?.transactionId === transactionId)?.order;

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

function change(next: readonly OrderRecord[]): void {
  records = next;
  for (const listener of [...listeners]) listener();
}
