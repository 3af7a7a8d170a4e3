import {
  ComplianceController,
  type ComplianceControllerMessenger,
  ComplianceService,
  type ComplianceServiceMessenger,
} from '@nembra/compliance-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { buildSettings } from '~/platform/build-settings';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const complianceService: MessengerClient<ComplianceService, ComplianceServiceMessenger> = {
  getMessenger: getComplianceServiceMessenger,
  init: complianceServiceInit,
};

export const complianceController: MessengerClient<ComplianceController, ComplianceControllerMessenger> = {
  getMessenger: getComplianceControllerMessenger,
  init: complianceControllerInit,
};

export function getComplianceServiceMessenger(parent: RootMessenger): ComplianceServiceMessenger {
  return new Messenger({ namespace: 'ComplianceService', parent });
}

export function getComplianceControllerMessenger(parent: RootMessenger): ComplianceControllerMessenger {
  const messenger: ComplianceControllerMessenger = new Messenger({ namespace: 'ComplianceController', parent });
  parent.delegate({
    messenger,
    actions: ['ComplianceService:checkWalletCompliance', 'ComplianceService:checkWalletsCompliance'],
  });
  return messenger;
}

export function complianceServiceInit({ controllerMessenger }: InitRequest<ComplianceServiceMessenger>) {
  const controller = new ComplianceService({
    messenger: controllerMessenger,
    apiUrl: buildSettings.complianceUrl,
    fetch: (...args) => fetch(...args),
  });
  return { controller };
}

export function complianceControllerInit({
  controllerMessenger,
  persistedState,
}: InitRequest<ComplianceControllerMessenger>) {
  const state = persistedState.ComplianceController;
  return { controller: new ComplianceController({ messenger: controllerMessenger, state }) };
}
