import {
  ClaimsController,
  type ClaimsControllerMessenger,
  type ClaimsControllerState,
  ClaimsService,
  type ClaimsServiceMessenger,
  type ClaimsServiceOptions,
  Env,
} from '@nembra/claims-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { buildSettings } from '~/platform/build-settings';
import { captureException } from '~/util/errorReports';
import { fetchWhereAllowed } from '../../utils/fetchWhereAllowed';

type ServiceOptions = Omit<ClaimsServiceOptions, 'messenger'>;

export const claimsService = {
  name: 'ClaimsService',
  getMessenger: getClaimsServiceMessenger,
  getInstanceOptions: getClaimsServiceInstanceOptions,
  init: ({ messenger, options }: { messenger: ClaimsServiceMessenger; options: ServiceOptions }) =>
    new ClaimsService({ messenger, ...options }),
} as const;

export const claimsController = {
  name: 'ClaimsController',
  getMessenger: getClaimsControllerMessenger,
  init: (request: { messenger: ClaimsControllerMessenger; state: Partial<ClaimsControllerState> | undefined }) =>
    new ClaimsController(request),
} as const;

export function getClaimsServiceMessenger(parent: RootMessenger): ClaimsServiceMessenger {
  const messenger: ClaimsServiceMessenger = new Messenger({ namespace: 'ClaimsService', parent });
  parent.delegate({
    messenger,
    actions: ['AuthenticationController:getBearerToken', 'AuthenticationController:getSessionProfile'],
  });
  return messenger;
}

export function getClaimsServiceInstanceOptions(): ServiceOptions {
  return {
    captureException,
    env: Env.PRD,
    fetchFunction: fetchWhereAllowed,
    urls: { [Env.PRD]: buildSettings.claimsUrl },
  };
}

export function getClaimsControllerMessenger(parent: RootMessenger): ClaimsControllerMessenger {
  const messenger: ClaimsControllerMessenger = new Messenger({ namespace: 'ClaimsController', parent });
  parent.delegate({
    messenger,
    actions: [
      'ClaimsService:fetchClaimsConfigurations',
      'ClaimsService:generateMessageForClaimSignature',
      'ClaimsService:getClaims',
      'ClaimsService:getClaimsApiUrl',
      'ClaimsService:getRequestHeaders',
      'KeyringController:signPersonalMessage',
    ],
  });
  return messenger;
}
