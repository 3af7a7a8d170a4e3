import { useEffect, useState } from 'react';
import type { NetworkFees } from '~/util/notifications';

/** Loads the fee once for each transaction. After an error no fee is shown. */
export function useNetworkFee({ getNetworkFees }: { getNetworkFees: () => Promise<NetworkFees> }) {
  const [data, setData] = useState<NetworkFees>();
  const [isLoading, setLoading] = useState(false);
  useEffect(() => {
    let isCurrent = true;
    const settle = (fees: NetworkFees | undefined) => {
      if (!isCurrent) return;
      setData(fees);
      setLoading(false);
    };
    setLoading(true);
    getNetworkFees().then(settle, () => settle(undefined));
    return () => {
      isCurrent = false;
    };
  }, [getNetworkFees]);
  return { data, isLoading };
}
