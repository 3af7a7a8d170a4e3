import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import type { PerpsStreamManager } from '~/core/Perps';
import { toAccountScope, toMarketScope } from '~/core/Perps';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectPerpsControllerState } from '~/selectors/perpsController';
import type { RootState } from '~/store/types';
import { usePerpsStream } from '../providers/PerpsStreamProvider';

/** Whether a value is shared by all accounts of an exchange and network, or belongs to one account. */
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
 * The last value of a stream. Undefined from the moment that the market, account or network changes until the new value
 * arrives. `key` identifies the subscription; without a key there is none.
 */
export function useStreamValue<Value>(
  owner: Owner,
  key: string | undefined,
  subscribe: (stream: PerpsStreamManager, tell: (value: Value) => void) => () => void,
): Value | undefined {
  const stream = usePerpsStream();
  const scope = useSelector(owner === 'account' ? selectAccountScope : selectMarketScope);
  const [held, setHeld] = useState<Held<Value>>();

  // biome-ignore lint/correctness/useExhaustiveDependencies: the key changes with everything that `subscribe` uses.
  useEffect(() => {
    if (key === undefined) return;
    return subscribe(stream, (value) => {
      // Read from the stream, since the store is updated a moment later after a switch.
      setHeld({ key, value, scope: owner === 'account' ? stream.getAccountScope() : stream.getMarketScope() });
    });
  }, [stream, key]);

  return held && held.key === key && held.scope === scope ? held.value : undefined;
}
