export {
  ClientController,
  type ClientControllerActions,
  type ClientControllerEvents,
  type ClientControllerMessenger,
  type ClientControllerState,
  clientControllerSelectors,
  getDefaultClientControllerState,
} from './ClientController';
