import type { ShellMessenger } from '@nembra/asset-shells';
import { TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import { ReduxService } from '~/core/redux/ReduxService';
import { stateWithAssets, toAssetsState, USDC } from '~/test/assetsState';
import { tokensControllerInit } from './inits';

it.each([
  { enabled: false, chains: ['0x1'] },
  { enabled: true, chains: [] },
])('retires the older token list only once the unified state is on: $enabled', ({ enabled, chains }) => {
  const assetsUnifyState = { enabled, featureVersion: '1', deprecatedControllers: ['TokensController'] };
  const controllers = { RemoteFeatureFlagController: { remoteFeatureFlags: { assetsUnifyState } } };
  const state = stateWithAssets(toAssetsState([USDC]), { controllers });
  ReduxService.store = { dispatch() {}, getState: () => state } as never;
  const root: TestRootMessengerOf<ShellMessenger<string>> = new TestRootMessenger();
  const { AccountsController, AssetsController } = state.engine.backgroundState;
  root.answer({
    'AccountsController:getState': () => AccountsController!,
    'AssetsController:getState': () => AssetsController!,
  });
  const controllerMessenger = root.createChild('TokensController', {
    actions: ['AccountsController:getState', 'AssetsController:getState'],
    events: ['AssetsController:stateChange', 'KeyringController:unlock'],
  });
  const { controller } = tokensControllerInit({ controllerMessenger } as Parameters<typeof tokensControllerInit>[0]);
  root.publishAs('KeyringController:unlock');
  expect(Object.keys(controller.state.allTokens)).toEqual(chains);
});
