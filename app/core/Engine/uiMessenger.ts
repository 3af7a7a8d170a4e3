import type { Messenger } from '@nembra/controller-host';
import { EngineHolder } from './holder';
import type { EngineActions, EngineEvents } from './types';

export type RouteMessenger = Messenger<string, EngineActions, EngineEvents>;

export type RouteCapabilities = {
  actions?: readonly EngineActions['type'][];
  events?: readonly EngineEvents['type'][];
};

/**
 * Gives the messengers of routes access to actions and events, and revokes it. Both methods throw when they cannot do
 * that.
 */
export type UIMessenger = {
  delegate(request: RouteCapabilities & { messenger: RouteMessenger }): Promise<void>;
  revoke(request: RouteCapabilities & { messenger: RouteMessenger }): Promise<void>;
};

/** Lets the compiler check the names that a screen asks for. */
export const defineAllowedRouteCapabilities = <Capabilities extends RouteCapabilities>(capabilities: Capabilities) =>
  capabilities;

/** Lets the compiler check the names that no screen may use. */
export const defineExcludedCapabilities = <Capabilities extends RouteCapabilities>(capabilities: Capabilities) =>
  capabilities;

// With access to a keyring, a screen could read the keys.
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

/** One entry for each client with actions or events that screens may not use. */
export const MESSENGERS_WITH_EXCLUSIONS: readonly RouteCapabilities[] = [EXCLUDED_CAPABILITIES];

/** Connects screens to the Engine that is currently running. */
export const uiMessenger: UIMessenger = {
  async delegate({ messenger, actions = [], events = [] }) {
    const { controllerMessenger } = EngineHolder;
    for (const type of [...actions, ...events]) {
      if (isWithheld(type)) throw new Error(`${type} is not for screens`);
    }
    // Elsewhere a handler may be registered later. For a screen, a missing one must fail here and not when the user
    // presses a button.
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
