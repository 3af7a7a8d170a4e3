import {
  type ActionsOf,
  BaseController,
  type ControllerGetStateAction,
  type ControllerStateChangeEvent,
  type Messenger,
} from '@nembra/controller-host';

export type ClientControllerState = {
  /** Whether the app is in the foreground. */
  isUiOpen: boolean;
};

export type ClientControllerActions =
  | ControllerGetStateAction<'ClientController', ClientControllerState>
  | ActionsOf<'ClientController', ClientController, 'setUiOpen'>;
export type ClientControllerEvents = ControllerStateChangeEvent<'ClientController', ClientControllerState>;
export type ClientControllerMessenger = Messenger<'ClientController', ClientControllerActions, ClientControllerEvents>;

export const getDefaultClientControllerState = (): ClientControllerState => ({ isUiOpen: false });

export const clientControllerSelectors = {
  selectIsUiOpen: (state: ClientControllerState) => state.isUiOpen,
};

// Not stored: after a start in the background, the last run's value would be wrong.
const metadata = {
  isUiOpen: { persist: false, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: false },
};

/** Tells other controllers whether the app is in use. */
export class ClientController extends BaseController<
  'ClientController',
  ClientControllerState,
  ClientControllerMessenger
> {
  constructor({ messenger, state }: { messenger: ClientControllerMessenger; state?: Partial<ClientControllerState> }) {
    super({
      name: 'ClientController',
      metadata,
      messenger,
      state: { ...getDefaultClientControllerState(), ...state },
    });
    messenger.registerMethodActionHandlers(this, ['setUiOpen']);
  }

  setUiOpen(isUiOpen: boolean): void {
    this.update((state) => {
      state.isUiOpen = isUiOpen;
    });
  }
}
