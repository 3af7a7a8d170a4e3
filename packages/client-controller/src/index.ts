/** Keeps whether the app is in use, for controllers that poll only then. */

export {
  ClientController,
  type ClientControllerActions,
  type ClientControllerEvents,
  type ClientControllerMessenger,
  type ClientControllerState,
  clientControllerSelectors,
  getDefaultClientControllerState,
} from './ClientController';
