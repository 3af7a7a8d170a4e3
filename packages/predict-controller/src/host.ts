import type { TraceAttributes } from '@nembra/controller-host';
import { isSameAddress } from '@nembra/primitives';
import type { PredictControllerMessenger } from './PredictController';
import type { PolymarketProvider } from './polymarket/PolymarketProvider';
import type { PredictTrackedEvent } from './types/platform';
import type { PredictControllerState } from './types/state';
import type { WithTraceOptions } from './withTrace';

export type ReadOptions<Result> = Omit<WithTraceOptions<Result>, 'trace'> & {
  name: string;
  tags?: TraceAttributes;
  data?: Record<string, unknown>;
};

/** What the parts of the controller share. */
export type PredictHost = {
  readonly messenger: PredictControllerMessenger;
  readonly state: PredictControllerState;
  readonly provider: PolymarketProvider;
  /** False while basic functionality is off. */
  isAllowed(): boolean;
  update(change: (state: PredictControllerState) => void): void;
  /** Makes a request to the venue, measures it and reports its failure. */
  read<Result>(
    options: ReadOptions<Result>,
    operation: (provider: PolymarketProvider) => Promise<Result>,
  ): Promise<Result>;
  trackEvent(event: PredictTrackedEvent): void;
  reportError(error: unknown, method: string, extras?: Record<string, unknown>): void;
};

/** Finds the entry of an address in a record, ignoring case. */
export function findByAddress<Value>(record: Readonly<Record<string, Value>>, address: string): Value | undefined {
  const key = findKey(record, address);
  return key === undefined ? undefined : record[key];
}

/** Sets the entry of an address, ignoring case; undefined removes it. */
export function setByAddress<Value>(record: Record<string, Value>, address: string, value: Value | undefined): void {
  const key = findKey(record, address) ?? address;
  if (value === undefined) delete record[key];
  else record[key] = value;
}

const findKey = (record: Readonly<Record<string, unknown>>, address: string) =>
  Object.keys(record).find((key) => isSameAddress(key, address));
