import { areAddressesEqual, type Hex } from '@nembra/primitives';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { EngineHolder } from '~/core/Engine/holder';
import type { EngineContext } from '~/core/Engine/types';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { VornDirectExchange } from './VornDirectExchange';

const exchangesByEngine = new WeakMap<EngineContext, Map<string, VornDirectExchange>>();

export function getVornDirectExchange(config: VornPublicConfig, wallet: Hex): VornDirectExchange {
  const engine = EngineHolder.context;
  const known = exchangesByEngine.get(engine) ?? new Map<string, VornDirectExchange>();
  exchangesByEngine.set(engine, known);
  const key = `${wallet.toLowerCase()} ${config.chainId}`;
  const existing = known.get(key);
  if (existing) {
    existing.updateConfig(config);
    return existing;
  }
  const exchange = new VornDirectExchange(
    { config, wallet },
    {
      isThere: () => EngineHolder.isRunning && EngineHolder.context === engine,
      isSelected: () => EngineHolder.isUnlocked && areAddressesEqual(getSelectedWallet(), wallet),
    },
  );
  known.set(key, exchange);
  return exchange;
}

const getSelectedWallet = () => selectSelectedAccountGroupEvmInternalAccount(ReduxService.store.getState())?.address;
