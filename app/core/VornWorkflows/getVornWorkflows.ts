import { areAddressesEqual, type Hex } from '@nembra/primitives';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { EngineHolder } from '~/core/Engine/holder';
import type { EngineContext } from '~/core/Engine/types';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { watchForErasure } from '~/util/vorn/session-storage';
import { VornWorkflows } from './VornWorkflows';

/** All screens share them: two that show the same order pay it once. They end with the Engine whose keys they use. */
const workflowsByEngine = new WeakMap<EngineContext, Map<string, VornWorkflows>>();

export function getVornWorkflows(config: VornPublicConfig, wallet: Hex): VornWorkflows {
  const engine = EngineHolder.context;
  const known = workflowsByEngine.get(engine) ?? new Map<string, VornWorkflows>();
  workflowsByEngine.set(engine, known);
  const contextKey = [wallet.toLowerCase(), config.chainId, config.networkProfile].join(':');
  const existing = known.get(contextKey);
  if (existing?.isWalletThere()) {
    existing.updateConfig(config);
    return existing;
  }
  const wasErased = watchErasure();
  const workflows = new VornWorkflows(
    { config, wallet, contextKey },
    {
      isThere: () => EngineHolder.isRunning && EngineHolder.context === engine && !wasErased(),
      isSelected: () => EngineHolder.isUnlocked && areAddressesEqual(getSelectedWallet(), wallet),
    },
  );
  known.set(contextKey, workflows);
  return workflows;
}

const getSelectedWallet = () => selectSelectedAccountGroupEvmInternalAccount(ReduxService.store.getState())?.address;

/** Tells whether the phone's wallet has been erased since. */
function watchErasure(): () => boolean {
  const requireNotErased = watchForErasure();
  return () => {
    try {
      requireNotErased();
      return false;
    } catch {
      return true;
    }
  };
}
