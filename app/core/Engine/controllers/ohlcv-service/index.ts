import { OHLCVService, type OHLCVServiceMessenger } from '@nembra/backend-streams';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { AppLogger } from '~/util/logger';
import { trace } from '~/util/trace';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const ohlcvService: MessengerClient<OHLCVService, OHLCVServiceMessenger> = {
  getMessenger: getOHLCVServiceMessenger,
  init: ohlcvServiceInit,
};

export function getOHLCVServiceMessenger(parent: RootMessenger): OHLCVServiceMessenger {
  const messenger: OHLCVServiceMessenger = new Messenger({ namespace: 'OHLCVService', parent });
  parent.delegate({ messenger, actions: ['BackendWebSocketService:subscribe'] });
  return messenger;
}

export function ohlcvServiceInit({ controllerMessenger }: InitRequest<OHLCVServiceMessenger>) {
  AppLogger.log('Initializing OHLCVService');
  const controller = new OHLCVService({ messenger: controllerMessenger, traceFn: trace });
  void controller.init();
  AppLogger.log('OHLCVService initialized');
  return { controller };
}
