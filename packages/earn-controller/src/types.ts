/*
 * Declares the shape of the earn controller's state and the messages it may exchange. The state
 * holds pooled staking data per chain and lending data side by side, built from the record types
 * of the API. The messenger type joins the controller's own actions and events with a short list
 * picked from other controllers, so a call or subscription outside that list does not compile.
 */
import type { AccountTreeControllerActions, AccountTreeControllerEvents } from '@nembra/account-tree-controller';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type { NetworkControllerActions, NetworkControllerEvents } from '@nembra/network-controller';
import type { TransactionControllerEvents } from '@nembra/transaction-controller';
import type {
  LendingMarket,
  LendingPositionRecord,
  PooledStakes,
  VaultApyAverages,
  VaultDailyApy,
  VaultMetadata,
} from './api/records';

/** Unknown values are absent, so that they are not shown as zero. */
export type PooledStakingChainState = {
  pooledStakes?: PooledStakes;
  exchangeRate?: string;
  vaultMetadata?: VaultMetadata;
  /**
   * Required, unlike its neighbours: without data this is an empty list and not absent.
   */
  vaultDailyApys: VaultDailyApy[];
  vaultApyAverages?: VaultApyAverages;
};

/**
 * Adds the market's id, address and protocol at the top level, although the nested `market` has
 * them too. Code that builds a position must fill both consistently.
 */
export type LendingPosition = LendingPositionRecord & { marketId: string; marketAddress: string; protocol: string };

/**
 * In `pooled_staking`, `isEligible` sits beside the numeric chain ids, so code that loops over the
 * keys must leave it out.
 */
export type EarnControllerState = {
  /** By decimal chain id. */
  pooled_staking: { isEligible: boolean; [chainId: number]: PooledStakingChainState };
  lending: {
    isEligible: boolean;
    markets: LendingMarket[];
    /** The positions of the selected account; absent until they are loaded. */
    positions?: LendingPosition[];
  };
};

/**
 * ActionsOf derives the messenger actions from this type, so a changed signature here also changes
 * what other controllers can call.
 */
export type EarnControllerMethods = {
  refreshPooledStakes(options?: { resetCache?: boolean; address?: string; chainId?: number }): Promise<void>;
};

export type EarnControllerActions =
  ControllerGetStateAction<'EarnController', EarnControllerState> | ActionsOf<'EarnController', EarnControllerMethods>;
export type EarnControllerEvents = ControllerStateChangeEvent<'EarnController', EarnControllerState>;

/** The controller's own actions and events, and those of others that it uses. */
export type EarnControllerMessenger = Messenger<
  'EarnController',
  | EarnControllerActions
  | Extract<
      NetworkControllerActions | AccountTreeControllerActions,
      {
        /**
         * Extract drops a name that matches no action without an error here; a misspelled one
         * shows up only where it is called.
         */
        type:
          | 'NetworkController:getState'
          | 'NetworkController:getNetworkClientById'
          | 'AccountTreeController:getAccountsFromSelectedAccountGroup';
      }
    >,
  | EarnControllerEvents
  | Extract<
      NetworkControllerEvents | AccountTreeControllerEvents | TransactionControllerEvents,
      {
        /**
         * The same holds for events: a name must match one in the union above to be kept.
         */
        type:
          | 'AccountTreeController:stateChange'
          | 'AccountTreeController:selectedAccountGroupChange'
          | 'TransactionController:transactionConfirmed'
          | 'NetworkController:networkDidChange';
      }
    >
>;
