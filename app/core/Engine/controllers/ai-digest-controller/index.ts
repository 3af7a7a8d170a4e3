/*
 * Builds the controller for AI digests together with the service that it fetches them through. The
 * service's address comes from the build constants, so it is fixed for each build.
 */
import { AiDigestController, type AiDigestControllerMessenger, AiDigestService } from '@nembra/ai-digest-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { BuildConstants } from '~/constants/BuildConstants';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const aiDigestController: MessengerClient<AiDigestController, AiDigestControllerMessenger> = {
  getMessenger: getAiDigestControllerMessenger,
  init: aiDigestControllerInit,
};

export function getAiDigestControllerMessenger(parent: RootMessenger): AiDigestControllerMessenger {
  return new Messenger({ namespace: 'AiDigestController', parent });
}

export function aiDigestControllerInit({
  controllerMessenger,
  persistedState,
}: InitRequest<AiDigestControllerMessenger>) {
  // Persisted state is handed over as it is, undefined included when nothing was stored. The
  // service is created here and held only by the controller.
  return {
    controller: new AiDigestController({
      messenger: controllerMessenger,
      state: persistedState.AiDigestController,
      digestService: new AiDigestService({ baseUrl: BuildConstants.DIGEST_API_URL }),
    }),
  };
}
