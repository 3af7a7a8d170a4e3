import { type Hex, resemblesAddress } from '@nembra/primitives';
import { useEffect, useMemo, useState } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';
import { isSmartContractAddress } from '~/util/transactions';

type Metadata = {
  symbol: string;
  decimals: string;
  name: string;
  /** The decimals that the contract reports, even after the user has changed the value. */
  statedDecimals?: string;
  isLoading: boolean;
  /** null while unknown. */
  isSmartContract: boolean | null;
};

const NOTHING: Metadata = { symbol: '', decimals: '', name: '', isLoading: false, isSmartContract: null };
const LOADING: Metadata = { ...NOTHING, isLoading: true };

/** Name, symbol and decimals that the contract at an address reports. The user can correct the symbol and decimals. */
export function useTokenMetadata(typedAddress: string, chainId: Hex, networkClientId?: string) {
  const address = typedAddress.trim();
  const [attempt, setAttempt] = useState(0);
  const lookup = useMemo(
    () => (resemblesAddress(address) ? { address, chainId, networkClientId, attempt } : undefined),
    [address, chainId, networkClientId, attempt],
  );
  // Stored with its lookup, so that the form never shows the values of the previous address, not even for one render.
  const [answer, setAnswer] = useState<{ lookup: unknown; metadata: Metadata }>();
  const metadata = !lookup ? NOTHING : answer?.lookup === lookup ? answer.metadata : LOADING;

  useEffect(() => {
    if (!lookup) return;
    const cancellation = new AbortController();
    void readMetadata(lookup, cancellation.signal).then((read) => {
      if (!cancellation.signal.aborted) setAnswer({ lookup, metadata: read });
    });
    return () => cancellation.abort();
  }, [lookup]);

  const correct = (changes: Partial<Metadata>) =>
    setAnswer((known) => known && { ...known, metadata: { ...known.metadata, ...changes } });
  return {
    ...metadata,
    setSymbol: (symbol: string) => correct({ symbol }),
    setDecimals: (decimals: string) => correct({ decimals }),
    retry: () => setAttempt((count) => count + 1),
  };
}

async function readMetadata(
  { address, chainId, networkClientId }: { address: string; chainId: Hex; networkClientId?: string },
  signal: AbortSignal,
): Promise<Metadata> {
  let isSmartContract: boolean | null = null;
  try {
    const { AssetsContractController, NetworkController } = EngineHolder.context;
    const clientId = networkClientId ?? NetworkController.findNetworkClientIdByChainId(chainId);
    // Reads use the last known block, which may be older than the contract.
    await NetworkController.getNetworkClientById(clientId).blockTracker.checkForLatestBlock();
    isSmartContract = await isSmartContractAddress(address, chainId, clientId);
    if (!isSmartContract || signal.aborted) return { ...NOTHING, isSmartContract };
    const [decimals, symbol, name] = await Promise.all([
      AssetsContractController.getERC20TokenDecimals(address, clientId),
      AssetsContractController.getERC721AssetSymbol(address, clientId),
      AssetsContractController.getERC20TokenName(address, clientId),
    ]);
    return { ...NOTHING, isSmartContract, symbol, name, decimals: String(decimals), statedDecimals: String(decimals) };
  } catch (error) {
    if (!signal.aborted) AppLogger.error(error, 'useTokenMetadata: failed to fetch token metadata');
    return { ...NOTHING, isSmartContract };
  }
}
