import { FontFamily, Skeleton, Text, TextVariant } from '@nembra/design-system';
import { type ApprovalType, toChecksumAddress } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { locale, strings } from '~/locales/i18n';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectEvmChainId, selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { formatAmountMaxPrecision } from '~/util/amounts';
import { calcTokenAmount } from '~/util/transactions';
import { NetworkDisplay } from '../rows/ConfirmationNetworkRow';
import { InfoRow } from '../rows/InfoRow';
import { toVisibleText } from '../signatures/toVisibleText';
import { ApprovalModal } from './ApprovalModal';
import type { RequestDataOf } from './requests';
import { useTokenBalance } from './useTokenBalance';

export function WatchAssetApproval({
  site,
  request,
}: {
  site: string;
  request: RequestDataOf<typeof ApprovalType.WatchAsset>;
}) {
  const selectedChainId = useSelector(selectEvmChainId);
  const selectedAccount = useSelector(selectSelectedAccountGroupEvmInternalAccount);
  const { asset, chainId = selectedChainId, interactingAddress = selectedAccount?.address } = request;
  const network = useSelector(selectEvmNetworkConfigurationsByChainId)[chainId];
  const networkClientId = network?.rpcEndpoints[network.defaultRpcEndpointIndex]?.networkClientId ?? '';
  const [tokenBalance, loading] = useTokenBalance(asset.address, interactingAddress, networkClientId);
  const symbol = toVisibleText(asset.symbol);
  const balance =
    tokenBalance && `${formatAmountMaxPrecision(locale, calcTokenAmount(tokenBalance, asset.decimals))} ${symbol}`;
  return (
    <ApprovalModal
      title={strings('confirm.sheet.watch_title', { symbol })}
      description={strings('confirm.sheet.watch_description', { site })}
    >
      <InfoRow label={strings('confirm.label.balance')}>
        {loading ? <Skeleton width={100} /> : (balance ?? strings('confirm.sheet.no_balance'))}
      </InfoRow>
      <InfoRow label={strings('confirm.label.network')}>
        <NetworkDisplay chainId={chainId} />
      </InfoRow>
      <InfoRow label={strings('confirm.label.interacting_with')} valueOnNewLine>
        <Text variant={TextVariant.BodySm} fontFamily={FontFamily.Mono} selectable>
          {toChecksumAddress(asset.address)}
        </Text>
      </InfoRow>
    </ApprovalModal>
  );
}
