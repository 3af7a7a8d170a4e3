/*
 * Swaps a controller's trading and reading methods for those of one shared set of overrides, then
 * wraps its provider lookup and seeds its state from the mock service. Each step runs in its own
 * guard, so one that throws does not stop the next. The profile has to be set before the state is
 * seeded, because the account written there is whatever the service holds at that moment.
 */
import { type PerpsController, WebSocketConnectionState } from '@nembra/perps-controller';
import { E2EControllerOverrides } from './E2EControllerOverrides';
import { type MockProfile, PerpsE2EMockService } from './PerpsE2EMockService';

const REPLACED = [
  'placeOrder',
  'depositWithOrder',
  'depositWithConfirmation',
  'cancelOrder',
  'getAccountState',
  'getPositions',
  'getMarkets',
  'closePosition',
  'updatePositionTPSL',
  'calculateLiquidationPrice',
  'getOrders',
  'getOrderFills',
  'getFunding',
  'subscribeToAccount',
  'subscribeToPositions',
  'subscribeToOrders',
  'subscribeToOrderFills',
  'subscribeToPrices',
] as const;
const OF_PROVIDER = ['getOrders', 'getOrderFills', 'getFunding', 'getMarkets'] as const;

type Methods = Record<string, unknown>;
type Listener = (state: WebSocketConnectionState, attempt: number) => void;

/**
 * Connects a controller with the simulated exchange. It looks connected and eligible from the start. Methods that
 * cannot be replaced stay as they are.
 */
export function applyE2EPerpsControllerMocks(controller: PerpsController): void {
  const overrides = new E2EControllerOverrides();
  const methods = controller as unknown as Methods;
  for (const name of REPLACED) {
    ignoreFailure(() => {
      const override = bind(overrides, name);
      // A listed name without a function in the overrides ends here, before anything is saved or
      // replaced.
      if (!override) return;
      if (methods[name]) methods[`_original_${name}`] = methods[name];
      methods[name] = override;
    });
  }

  ignoreFailure(() => {
    const getActiveProvider = methods.getActiveProvider as (() => Methods) | undefined;
    methods._original_getActiveProvider = getActiveProvider;
    // The wrapper runs at each lookup, so a provider that is swapped later is patched as well.
    // Without an original lookup, an empty object takes the provider's place.
    methods.getActiveProvider = () => connect(getActiveProvider?.call(controller) ?? {}, overrides);
  });

  ignoreFailure(() => {
    const { mockProfile } = controller.state as { mockProfile?: MockProfile };
    if (!mockProfile) return;
    PerpsE2EMockService.setProfile(mockProfile);
    PerpsE2EMockService.getInstance().reset();
  });

  ignoreFailure(() => {
    // Taken off the controller, the method would lose its `this`, hence the binding.
    const update = (methods.update as (change: (state: PerpsController['state']) => void) => void).bind(controller);
    update((state) => {
      state.accountState = PerpsE2EMockService.getInstance().getMockAccountState();
      state.lastUpdateTimestamp = Date.now();
      state.lastError = null;
      state.isEligible = true;
    });
  });
}

function connect(provider: Methods, overrides: E2EControllerOverrides): Methods {
  // Writes into the provider itself, so members not named here, such as its protocol id, remain
  // usable.
  return Object.assign(provider, {
    ping: async () => undefined,
    getWebSocketConnectionState: () => WebSocketConnectionState.Connected,
    subscribeToConnectionState(listener: Listener) {
      // The timer lets the caller receive its unsubscribe function before the first state arrives.
      setTimeout(() => listener(WebSocketConnectionState.Connected, 0));
      return () => {};
    },
    getUserHistory: async () => PerpsE2EMockService.getInstance().getMockUserHistory(),
    ...Object.fromEntries(OF_PROVIDER.map((name) => [name, bind(overrides, name)])),
  });
}

function bind(overrides: E2EControllerOverrides, name: string): unknown {
  const method = (overrides as unknown as Methods)[name];
  return typeof method === 'function' ? method.bind(overrides) : undefined;
}

function ignoreFailure(step: () => void): void {
  try {
    step();
  } catch {
    // The controller keeps its own method.
  }
}
