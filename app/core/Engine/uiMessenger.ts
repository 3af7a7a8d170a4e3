import type { Messenger } from '@nembra/controller-host';
import { EngineHolder } from './holder';
import type { EngineActions, EngineEvents } from './types';

export type RouteMessenger = Messenger<string, EngineActions, EngineEvents>;

export type RouteCapabilities = {
  actions?: readonly EngineActions['type'][];
  events?: readonly EngineEvents['type'][];
};

/** Hands capabilities to the messengers of routes, and takes them back. Both fail when that cannot be done. */
export type UIMessenger = {
  delegate(request: RouteCapabilities & { messenger: RouteMessenger }): Promise<void>;
  revoke(request: RouteCapabilities & { messenger: RouteMessenger }): Promise<void>;
};

/** Checks the names that a screen asks for. */
export const defineAllowedRouteCapabilities = <Capabilities extends RouteCapabilities>(capabilities: Capabilities) =>
  capabilities;

/** Checks the names that no screen may have. */
export const defineExcludedCapabilities = <Capabilities extends RouteCapabilities>(capabilities: Capabilities) =>
  capabilities;

// With a keyring in its hands a screen could read the keys.
export const EXCLUDED_CAPABILITIES = defineExcludedCapabilities({
  actions: [
    'KeyringController:addNewKeyring',
    'KeyringController:getKeyringsByType',
    'KeyringController:getKeyringForAccount',
    'KeyringController:withController',
    'KeyringController:withKeyring',
    'KeyringController:withKeyringUnsafe',
    'KeyringController:withKeyringV2',
    'KeyringController:withKeyringV2Unsafe',
  ],
});

/** One entry for each client that withholds something. */
export const MESSENGERS_WITH_EXCLUSIONS: readonly RouteCapabilities[] = [EXCLUDED_CAPABILITIES];

/** The UI's way to the Engine that runs at the time. */
export const uiMessenger: UIMessenger = {
  async delegate({ messenger, actions = [], events = [] }) {
    const { controllerMessenger } = EngineHolder;
    for (const type of [...actions, ...events]) {
      if (isWithheld(type)) throw new Error(`${type} is not for screens`);
    }
    // Elsewhere an owner may come later; a screen would only find out when its user presses something.
    for (const type of actions) {
      if (!controllerMessenger.canCall(type)) throw new Error(`A handler for ${type} has not been registered`);
    }
    controllerMessenger.delegate({ messenger, actions, events });
  },

  async revoke(request) {
    if (EngineHolder.isRunning) EngineHolder.controllerMessenger.revoke(request);
  },
};

function isWithheld(type: string): boolean {
  return MESSENGERS_WITH_EXCLUSIONS.some(({ actions = [], events = [] }) =>
    [...actions, ...events].some((excluded) => excluded === type),
  );
}
