import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';

export type WalletComplianceStatus = { address: string; blocked: boolean; checkedAt: number };

export type ComplianceControllerState = {
  /** By address, as it was requested. */
  walletComplianceStatusMap: Record<string, WalletComplianceStatus>;
  /** Milliseconds since 1970; null before the first check. */
  lastCheckedAt: number | null;
};

export type Verdict = { address: string; blocked: boolean };

export type ComplianceServiceActions = ActionsOf<
  'ComplianceService',
  {
    checkWalletCompliance(address: string): Promise<Verdict>;
    checkWalletsCompliance(addresses: string[]): Promise<Verdict[]>;
  }
>;
export type ComplianceServiceMessenger = Messenger<'ComplianceService', ComplianceServiceActions>;

export type ComplianceControllerActions =
  | ControllerGetStateAction<'ComplianceController', ComplianceControllerState>
  | ActionsOf<
      'ComplianceController',
      {
        checkWalletCompliance(address: string): Promise<void>;
        checkWalletsCompliance(addresses: string[]): Promise<void>;
      }
    >;
export type ComplianceControllerEvents = ControllerStateChangeEvent<'ComplianceController', ComplianceControllerState>;
export type ComplianceControllerMessenger = Messenger<
  'ComplianceController',
  ComplianceControllerActions | ComplianceServiceActions,
  ComplianceControllerEvents
>;
