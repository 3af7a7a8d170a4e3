import type { Hex } from '@nembra/primitives';
import { strings } from '~/locales/i18n';
import { Name } from '../names/Name';
import { InfoRow } from '../rows/InfoRow';
import { useTokenAsset } from './useTokenAsset';

/** Says which contract is meant where nobody vouches for a token: any contract can call itself after a coin of worth. */
export function TokenContractRow({ address }: { address: Hex | undefined }) {
  const { isVouchedFor } = useTokenAsset(address);
  if (!address || isVouchedFor) return null;
  return (
    <InfoRow label={strings('confirm.label.token_contract')}>
      <Name address={address} isContract />
    </InfoRow>
  );
}
