import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import type { PerpsStreamManager } from '~/core/Perps';
import { toAccountScope, toMarketScope } from '~/core/Perps';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectPerpsControllerState } from '~/selectors/perpsController';
import type { RootState } from '~/store/types';
import { usePerpsStream } from '../providers/PerpsStreamProvider';

/** Whose data a value is: that of everybody on an exchange and network, or of one account there. */
type Owner = 'market' | 'account';
type Held<Value> = { key: string; scope: string | undefined; value: Value };

const selectMarketScope = (state: RootState) => toMarketScope(selectPerpsControllerState(state) ?? {});
const selectAccountScope = (state: RootState) => {
  const { activeProvider, isTestnet } = selectPerpsControllerState(state) ?? {};
  return toAccountScope({
    activeProvider,
    isTestnet,
    address: selectSelectedAccountGroupEvmInternalAccount(state)?.address,
  });
};

/**
 * The last value of a channel. Nothing while the value is that of another market, account or network than the one that is
 * shown: not even for the frame in which it changes. `key` names what is subscribed to; without one nothing is.
 */
export function useStreamValue<Value>(
  owner: Owner,
  key: string | undefined,
  subscribe: (stream: PerpsStreamManager, tell: (value: Value) => void) => () => void,
): Value | undefined {
  const stream = usePerpsStream();
  const scope = useSelector(owner === 'account' ? selectAccountScope : selectMarketScope);
  const [held, setHeld] = useState<Held<Value>>();

  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for all that `subscribe` closes over.
  useEffect(() => {
    if (key === undefined) return;
    return subscribe(stream, (value) => {
      // The store learns of a switch a moment after the channels have.
      setHeld({ key, value, scope: owner === 'account' ? stream.getAccountScope() : stream.getMarketScope() });
    });
  }, [stream, key]);

  return held && held.key === key && held.scope === scope ? held.value : undefined;
}
