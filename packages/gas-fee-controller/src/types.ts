/*
 * Types gas fee estimates as a union told apart by `gasEstimateType`: checking that tag narrows
 * `gasFeeEstimates` to the shape that belongs to it. The fetch action takes a network client ID
 * and resolves with one member of this union. The state holds the same union at its top level,
 * widened by the `none` case, and once more per chain ID.
 */
import type { ControllerGetStateAction, ControllerStateChangeEvent, Messenger } from '@nembra/controller-host';
import type { NetworkControllerActions, NetworkControllerEvents } from '@nembra/network-controller';
import type { Hex } from '@nembra/primitives';

export const GasEstimateType = {
  FeeMarket: 'fee-market',
  Legacy: 'legacy',
  GasPrice: 'eth_gasPrice',
  None: 'none',
} as const;
export type GasEstimateType = (typeof GasEstimateType)[keyof typeof GasEstimateType];

/** Fees are decimal strings in gwei, waiting times are in milliseconds. */
export type FeeMarketLevel = {
  suggestedMaxFeePerGas: string;
  suggestedMaxPriorityFeePerGas: string;
  minWaitTimeEstimate?: number;
  maxWaitTimeEstimate?: number;
};
export type FeeMarketEstimates = {
  low: FeeMarketLevel;
  medium: FeeMarketLevel;
  high: FeeMarketLevel;
  estimatedBaseFee: string;
};
export type LegacyEstimates = { low: string; medium: string; high: string };

/**
 * Has no `none` member, so a fetched result and an entry in `gasFeeEstimatesByChainId` carry
 * estimates of some kind.
 */
export type GasFeeData =
  | { gasEstimateType: typeof GasEstimateType.FeeMarket; gasFeeEstimates: FeeMarketEstimates }
  | { gasEstimateType: typeof GasEstimateType.Legacy; gasFeeEstimates: LegacyEstimates }
  | { gasEstimateType: typeof GasEstimateType.GasPrice; gasFeeEstimates: { gasPrice: string } };

/** The estimates of the selected network, and of every network that was requested. */
export type GasFeeControllerState = (
  | GasFeeData
  | { gasEstimateType: typeof GasEstimateType.None; gasFeeEstimates: Record<string, never> }
) & {
  /**
   * Keyed by chain ID, whereas the fetch action takes a network client ID. A chain without a
   * request has no entry, though the `Record` type doesn't show that.
   */
  gasFeeEstimatesByChainId: Record<Hex, GasFeeData>;
};

export type GasFeeControllerActions =
  | ControllerGetStateAction<'GasFeeController', GasFeeControllerState>
  | {
      type: 'GasFeeController:fetchGasFeeEstimates';
      handler: (request: { networkClientId: string }) => Promise<GasFeeData>;
    };

export type GasFeeControllerEvents = ControllerStateChangeEvent<'GasFeeController', GasFeeControllerState>;

export type GasFeeControllerMessenger = Messenger<
  'GasFeeController',
  GasFeeControllerActions | NetworkControllerActions,
  GasFeeControllerEvents | NetworkControllerEvents
>;
