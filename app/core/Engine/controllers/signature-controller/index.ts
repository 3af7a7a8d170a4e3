/*
 * Sets up the controller that handles requests to sign messages. Its messenger lets it ask for
 * approval, sign through the keyring, write to the log and look up accounts, networks and
 * permissions. Whether a request may be sent for decoding is decided anew each time, from the
 * preferences and the basic functionality setting. A failure to construct the controller is logged
 * and passed on.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { SignatureController, type SignatureControllerMessenger } from '@nembra/signature-controller';
import { ReduxService } from '~/core/redux/ReduxService';
import { buildSettings } from '~/platform/build-settings';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { AppLogger } from '~/util/logger';
import { trace } from '~/util/trace';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const signatureController: MessengerClient<SignatureController, SignatureControllerMessenger> = {
  getMessenger: getSignatureControllerMessenger,
  init: SignatureControllerInit,
};

export function getSignatureControllerMessenger(parent: RootMessenger): SignatureControllerMessenger {
  const messenger: SignatureControllerMessenger = new Messenger({ namespace: 'SignatureController', parent });
  parent.delegate({
    messenger,
    actions: [
      'AccountsController:getState',
      'ApprovalController:addRequest',
      'KeyringController:signPersonalMessage',
      'KeyringController:signTypedMessage',
      'LoggingController:add',
      'NetworkController:getNetworkClientById',
      'VantroPermissionsController:decodePermissionFromPermissionContextForOrigin',
    ],
  });
  return messenger;
}

export function SignatureControllerInit({
  controllerMessenger: messenger,
  persistedState,
  getMessengerClient,
}: InitRequest<SignatureControllerMessenger>) {
  // The preferences client must be available at this point. The lookup stands outside the try
  // block, so its failure is not logged as one of this controller.
  const preferences = getMessengerClient('PreferencesController');
  try {
    const controller = new SignatureController({
      messenger,
      state: persistedState.SignatureController,
      trace,
      decodingApiUrl: buildSettings.signatureDecodingUrl,
      // Both settings must be on. They are read at each call, so a change by the user counts from
      // the next request without rebuilding the controller.
      isDecodeSignatureRequestEnabled: () =>
        preferences.state.useTransactionSimulations && selectBasicFunctionalityEnabled(ReduxService.store.getState()),
    });
    return { controller };
  } catch (error) {
    // Logging names the controller that failed, and rethrowing keeps the caller from going on
    // without it.
    AppLogger.error(error, 'Failed to initialize SignatureController');
    throw error;
  }
}
