import { type AnalyticsControllerActions, analyticsControllerSelectors } from '@nembra/analytics-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  ProfileMetricsController,
  type ProfileMetricsControllerMessenger,
  ProfileMetricsService,
  type ProfileMetricsServiceMessenger,
  ProofOfOwnershipService,
  type ProofOfOwnershipServiceMessenger,
} from '@nembra/profile-metrics-controller';
import { buildSettings } from '~/platform/build-settings';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

const INITIAL_DELAY_MS = 60_000;

type ProfileMetricsControllerInitMessenger = Messenger<'ProfileMetricsControllerInit', AnalyticsControllerActions>;

export const profileMetricsController: MessengerClient<
  ProfileMetricsController,
  ProfileMetricsControllerMessenger,
  ProfileMetricsControllerInitMessenger
> = {
  getMessenger: getProfileMetricsControllerMessenger,
  getInitMessenger: getProfileMetricsControllerInitMessenger,
  init: profileMetricsControllerInit,
};

export const profileMetricsService: MessengerClient<ProfileMetricsService, ProfileMetricsServiceMessenger> = {
  getMessenger: getProfileMetricsServiceMessenger,
  init: profileMetricsServiceInit,
};

export const proofOfOwnershipService: MessengerClient<ProofOfOwnershipService, ProofOfOwnershipServiceMessenger> = {
  getMessenger: getProofOfOwnershipServiceMessenger,
  init: proofOfOwnershipServiceInit,
};

export function getProfileMetricsControllerMessenger(parent: RootMessenger): ProfileMetricsControllerMessenger {
  const messenger: ProfileMetricsControllerMessenger = new Messenger({ namespace: 'ProfileMetricsController', parent });
  parent.delegate({
    messenger,
    actions: [
      'AccountsController:getState',
      'ProfileMetricsService:submitMetrics',
      'ProfileMetricsService:fetchNonces',
      'ProofOfOwnershipService:sign',
    ],
    events: [
      'AccountsController:accountAdded',
      'AccountsController:accountRemoved',
      'KeyringController:lock',
      'KeyringController:unlock',
      'TransactionController:transactionSubmitted',
    ],
  });
  return messenger;
}

export function getProfileMetricsControllerInitMessenger(parent: RootMessenger): ProfileMetricsControllerInitMessenger {
  const messenger: ProfileMetricsControllerInitMessenger = new Messenger({
    namespace: 'ProfileMetricsControllerInit',
    parent,
  });
  parent.delegate({ messenger, actions: ['AnalyticsController:getState'] });
  return messenger;
}

export function getProfileMetricsServiceMessenger(parent: RootMessenger): ProfileMetricsServiceMessenger {
  const messenger: ProfileMetricsServiceMessenger = new Messenger({ namespace: 'ProfileMetricsService', parent });
  parent.delegate({ messenger, actions: ['AuthenticationController:getBearerToken'] });
  return messenger;
}

export function getProofOfOwnershipServiceMessenger(parent: RootMessenger): ProofOfOwnershipServiceMessenger {
  const messenger: ProofOfOwnershipServiceMessenger = new Messenger({ namespace: 'ProofOfOwnershipService', parent });
  parent.delegate({ messenger, actions: ['KeyringController:signPersonalMessage'] });
  return messenger;
}

export function profileMetricsControllerInit({
  controllerMessenger,
  initMessenger,
  persistedState,
  analyticsId,
  getState,
}: InitRequest<ProfileMetricsControllerMessenger, ProfileMetricsControllerInitMessenger>) {
  const controller = new ProfileMetricsController({
    messenger: controllerMessenger,
    state: persistedState.ProfileMetricsController,
    // Both consents are read at each call, because the user may withdraw either.
    assertUserOptedIn: () =>
      analyticsControllerSelectors.selectEnabled(initMessenger.call('AnalyticsController:getState')) === true &&
      getState().legalNotices.isPna25Acknowledged === true,
    getKestlyticsId: () => analyticsId,
    initialDelayDuration: INITIAL_DELAY_MS,
  });
  return { controller };
}

export function profileMetricsServiceInit({ controllerMessenger }: InitRequest<ProfileMetricsServiceMessenger>) {
  const controller = new ProfileMetricsService({
    messenger: controllerMessenger,
    fetch: (...args) => fetch(...args),
    authApiUrl: buildSettings.authenticationUrl,
  });
  return { controller };
}

export function proofOfOwnershipServiceInit({ controllerMessenger }: InitRequest<ProofOfOwnershipServiceMessenger>) {
  return { controller: new ProofOfOwnershipService({ messenger: controllerMessenger }) };
}
