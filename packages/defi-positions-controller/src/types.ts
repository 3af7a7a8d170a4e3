import type { AccountTreeControllerActions, AccountTreeControllerEvents } from '@nembra/account-tree-controller';
import type { DeFiPositionsAnswer } from '@nembra/api-platform-client';
import type { ControllerGetStateAction, ControllerStateChangeEvent, Messenger } from '@nembra/controller-host';
import type { KeyringControllerEvents } from '@nembra/keyring-controller';
import type { RemoteFeatureFlagControllerActions } from '@nembra/remote-feature-flag-controller';
import type { TransactionControllerEvents } from '@nembra/transaction-controller';

export type DeFiPosition = DeFiPositionsAnswer['positions'][number];

/** What one account has in one protocol on one chain. */
export type DeFiProtocolGroup = {
  groupId: string;
  name: string;
  image?: string;
  chainId: string;
  /** What is owed counts against it. Positions without a price count nothing. */
  marketValue: number;
  hasUnpriced: boolean;
  positions: DeFiPosition[];
};

/** `unavailable`: the last request failed, and the positions are those from before. */
export type DeFiPositionsStatus = 'unknown' | 'current' | 'unavailable';

/** By account address in lower case. */
export type DeFiPositionsControllerState = {
  /** Without positions as long as the service has never answered. */
  allDeFiPositions: Record<string, { status: DeFiPositionsStatus; positions?: DeFiPosition[] }>;
};

/** By account id. */
export type DeFiPositionsControllerV2State = {
  allDeFiPositionsV2: Record<string, DeFiPosition[]>;
  /** In which currency those positions are valued. */
  currencyByAccount: Record<string, string>;
  /** By account id, for those that were asked for. */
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
