/*
 * Sets up the controller that keeps descriptive data about the subjects of permissions, such as
 * connected sites. Its messenger may ask only whether a subject has permissions.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { SubjectMetadataController, type SubjectMetadataControllerMessenger } from '@nembra/permission-controller';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const subjectMetadataController: MessengerClient<SubjectMetadataController, SubjectMetadataControllerMessenger> =
  {
    getMessenger: getSubjectMetadataControllerMessenger,
    init: subjectMetadataControllerInit,
  };

export function getSubjectMetadataControllerMessenger(parent: RootMessenger): SubjectMetadataControllerMessenger {
  const messenger: SubjectMetadataControllerMessenger = new Messenger({
    namespace: 'SubjectMetadataController',
    parent,
  });
  parent.delegate({ messenger, actions: ['PermissionController:hasPermissions'] });
  return messenger;
}

export function subjectMetadataControllerInit({
  controllerMessenger,
  persistedState,
}: InitRequest<SubjectMetadataControllerMessenger>) {
  // The controller starts from an empty state when nothing was persisted. The limit of 100 bounds
  // the cached subjects, which keeps the persisted state from growing with every site visited.
  return {
    controller: new SubjectMetadataController({
      messenger: controllerMessenger,
      state: persistedState.SubjectMetadataController ?? {},
      subjectCacheLimit: 100,
    }),
  };
}
