import type { AccountTreeControllerActions, AccountTreeControllerEvents } from '@nembra/account-tree-controller';
import type { DeFiPositionsAnswer } from '@nembra/api-platform-client';
import type { ControllerGetStateAction, ControllerStateChangeEvent, Messenger } from '@nembra/controller-host';
import type { KeyringControllerEvents } from '@nembra/keyring-controller';
import type { RemoteFeatureFlagControllerActions } from '@nembra/remote-feature-flag-controller';
import type { TransactionControllerEvents } from '@nembra/transaction-controller';

export type DeFiPosition = DeFiPositionsAnswer['positions'][number];

/** An account's positions in one protocol on one chain. */
export type DeFiProtocolGroup = {
  groupId: string;
  name: string;
  image?: string;
  chainId: string;
  /** Debts are subtracted. Positions without a price are not included. */
  marketValue: number;
  hasUnpriced: boolean;
  positions: DeFiPosition[];
};

/** `unavailable`: the last request failed, and the positions are from an earlier one. */
export type DeFiPositionsStatus = 'unknown' | 'current' | 'unavailable';

/** By lower-case account address. */
export type DeFiPositionsControllerState = {
  /** `positions` is absent until the service has answered for the first time. */
  allDeFiPositions: Record<string, { status: DeFiPositionsStatus; positions?: DeFiPosition[] }>;
};

/** By account id. */
export type DeFiPositionsControllerV2State = {
  allDeFiPositionsV2: Record<string, DeFiPosition[]>;
  /** The currency of the positions' values. */
  currencyByAccount: Record<string, string>;
  /** By account id, for accounts whose positions were requested. */
  statusByAccount: Record<string, DeFiPositionsStatus>;
};

export type DeFiPositionsControllerMessenger = Messenger<
  'DeFiPositionsController',
  ControllerGetStateAction<'DeFiPositionsController', DeFiPositionsControllerState> | AccountTreeControllerActions,
  | ControllerStateChangeEvent<'DeFiPositionsController', DeFiPositionsControllerState>
  | AccountTreeControllerEvents
  | KeyringControllerEvents
  | TransactionControllerEvents
>;

export type DeFiPositionsControllerV2Messenger = Messenger<
  'DeFiPositionsControllerV2',
  | ControllerGetStateAction<'DeFiPositionsControllerV2', DeFiPositionsControllerV2State>
  | AccountTreeControllerActions
  | RemoteFeatureFlagControllerActions,
  ControllerStateChangeEvent<'DeFiPositionsControllerV2', DeFiPositionsControllerV2State>
>;
