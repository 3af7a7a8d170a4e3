import type { Hex } from '@nembra/primitives';
import { strings } from '~/locales/i18n';
import { Name } from '../names/Name';
import { InfoRow } from '../rows/InfoRow';
import { useTokenAsset } from './useTokenAsset';

/** Shows the contract of an unverified token, because any contract can give itself the name of a valuable coin. */
export function TokenContractRow({ address }: { address: Hex | undefined }) {
  const { isVouchedFor } = useTokenAsset(address);
  if (!address || isVouchedFor) return null;
  return (
    <InfoRow label={strings('confirm.label.token_contract')}>
      <Name address={address} isContract />
    </InfoRow>
  );
}
