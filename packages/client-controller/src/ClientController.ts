import {
  type ActionsOf,
  BaseController,
  type ControllerGetStateAction,
  type ControllerStateChangeEvent,
  type Messenger,
} from '@nembra/controller-host';

export type ClientControllerState = {
  /** The app is in front of its user. */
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

// True of this run only: a start in the background must not believe the last run.
const metadata = {
  isUiOpen: { persist: false, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: false },
};

/** Tells the other clients whether the app is in use. */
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
