import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  CorvelApiService,
  type CorvelApiServiceMessenger,
  type CorvelApiServiceOptions,
  CorvelController,
  type CorvelControllerMessenger,
  type CorvelControllerOptions,
  type CorvelControllerState,
  Env,
} from '@nembra/corvel-controller';
import { ReduxService } from '~/core/redux/ReduxService';
import { buildSettings } from '~/platform/build-settings';
import { selectIsPna25Acknowledged } from '~/selectors/legalNotices';
import { selectPreferences } from '~/selectors/preferencesController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { captureException } from '~/util/errorReports';
import { fetchWhereAllowed } from '../../utils/fetchWhereAllowed';

type ServiceOptions = Omit<CorvelApiServiceOptions, 'messenger'>;
type ControllerOptions = Omit<CorvelControllerOptions, 'messenger' | 'state'>;

export const corvelApiService = {
  name: 'CorvelApiService',
  getMessenger: getCorvelApiServiceMessenger,
  getInstanceOptions: getCorvelApiServiceInstanceOptions,
  init: ({ messenger, options }: { messenger: CorvelApiServiceMessenger; options: ServiceOptions }) =>
    new CorvelApiService({ messenger, ...options }),
} as const;

export const corvelController = {
  name: 'CorvelController',
  getMessenger: getCorvelControllerMessenger,
  getInstanceOptions: (): ControllerOptions => ({
    isEnabled: () => {
      const state = ReduxService.store.getState();
      return selectBasicFunctionalityEnabled(state) && selectPreferences(state).securityAlertsEnabled;
    },
    // Before the user has acknowledged the privacy notice, no sent payment or signature is reported.
    mayReport: () => selectIsPna25Acknowledged(ReduxService.store.getState()),
  }),
  init: ({
    messenger,
    options,
    state,
  }: {
    messenger: CorvelControllerMessenger;
    options: ControllerOptions;
    state: Partial<CorvelControllerState> | undefined;
  }) => new CorvelController({ messenger, state, ...options }),
} as const;

export function getCorvelApiServiceMessenger(parent: RootMessenger): CorvelApiServiceMessenger {
  const messenger: CorvelApiServiceMessenger = new Messenger({ namespace: 'CorvelApiService', parent });
  parent.delegate({ messenger, actions: ['AuthenticationController:getBearerToken'] });
  return messenger;
}

export function getCorvelApiServiceInstanceOptions(): ServiceOptions {
  return {
    captureException,
    env: Env.PRD,
    fetch: fetchWhereAllowed,
    urls: { [Env.PRD]: buildSettings.corvelUrl },
  };
}

export function getCorvelControllerMessenger(parent: RootMessenger): CorvelControllerMessenger {
  const messenger: CorvelControllerMessenger = new Messenger({ namespace: 'CorvelController', parent });
  parent.delegate({
    messenger,
    actions: [
      'CorvelApiService:checkCoverage',
      'CorvelApiService:checkSignatureCoverage',
      'CorvelApiService:logSignature',
      'CorvelApiService:logTransaction',
    ],
    events: ['SignatureController:signed', 'SignatureController:stateChange', 'TransactionController:stateChange'],
  });
  return messenger;
}
