import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import {
  selectSelectedAccountGroup,
  selectSelectedAccountGroupEvmInternalAccount,
} from '~/selectors/accountTreeController';
import { selectProviderConfig } from '~/selectors/networkController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { getCachedENSName, isDefaultAccountName } from '~/util/address';
import { doENSReverseLookup } from '~/util/ens';
import { whenIdle } from '~/util/whenIdle';

/** Delays the lookup until the home screen has drawn, because it loads a library. */
const PATIENCE_MS = 3_000;

/** The ENS name that the address's owner has set; empty until one is found. */
export function useEnsNameByAddress(address: string | undefined): { ensName: string } {
  const { chainId } = useSelector(selectProviderConfig);
  const [found, setFound] = useState({ address, chainId, ensName: '' });
  useEffect(() => {
    if (!address) return;
    let isLatest = true;
    const lookUp = () => {
      if (!isLatest) return;
      doENSReverseLookup(address, chainId).then(
        (ensName = '') => isLatest && setFound({ address, chainId, ensName }),
        () => {},
      );
    };
    const timer = setTimeout(() => whenIdle(lookUp), PATIENCE_MS);
    return () => {
      isLatest = false;
      clearTimeout(timer);
    };
  }, [address, chainId]);
  const isCurrent = found.address === address && found.chainId === chainId;
  return { ensName: (isCurrent && found.ensName) || (address && getCachedENSName(address, chainId)) || '' };
}

/** The selected account's name: the user's own, else its ENS name, else the default one. */
export function useAccountName(): string {
  const name = useSelector(selectSelectedAccountGroup)?.metadata.name ?? '';
  const address = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address;
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const isDefault = isDefaultAccountName(name);
  const { ensName } = useEnsNameByAddress(isDefault && mayAsk ? address : undefined);
  return (isDefault && ensName) || name;
}
