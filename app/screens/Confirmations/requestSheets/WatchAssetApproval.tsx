/*
 * Shows an asset that a site asks the wallet to watch, either an NFT or a token. The request may
 * leave out the chain and the account, so the selected ones fill the gaps before the asset is
 * handed to its view. Both views end in the same rows for network and contract address and are
 * answered through ApprovalModal. Only the token view looks up a balance.
 */
import { FontFamily, Skeleton, Text, TextVariant } from '@nembra/design-system';
import { type ApprovalType, type Hex, toChecksumAddress } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { useMask } from '~/hooks/useMask';
import { locale, strings } from '~/locales/i18n';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectEvmChainId, selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { formatAmountMaxPrecision } from '~/util/amounts';
import { calcTokenAmount } from '~/util/transactions';
import { NetworkDisplay } from '../rows/ConfirmationNetworkRow';
import { InfoRow } from '../rows/InfoRow';
import { toVisibleText } from '../signatures/toVisibleText';
import { useERC20TokenBalance } from '../tokens/useERC20TokenBalance';
import { ApprovalModal } from './ApprovalModal';
import type { RequestDataOf } from './requests';

type WatchRequest = RequestDataOf<typeof ApprovalType.WatchAsset>;
type AssetProps<Asset> = { site: string; asset: Asset; chainId: Hex; interactingAddress: Hex | undefined };

export function WatchAssetApproval({ site, request }: { site: string; request: WatchRequest }) {
  const selectedChainId = useSelector(selectEvmChainId);
  const selectedAccount = useSelector(selectSelectedAccountGroupEvmInternalAccount);
  // The defaults apply only to fields that the request leaves out. The address can still be
  // undefined when no account is selected, which is why AssetProps allows it.
  const {
    asset,
    chainId = selectedChainId,
    interactingAddress = selectedAccount?.address as Hex | undefined,
  } = request;
  const props = { site, chainId, interactingAddress };
  // The schema tries the token form first and drops unknown keys. An asset with a valid symbol and
  // decimals therefore arrives without its tokenId and is shown as a token, even if the site sent
  // one.
  return 'tokenId' in asset ? <WatchNft {...props} asset={asset} /> : <WatchToken {...props} asset={asset} />;
}

type SuggestedNft = Extract<WatchRequest['asset'], { tokenId: string }>;
type SuggestedToken = Exclude<WatchRequest['asset'], SuggestedNft>;

/** The NFT's image is not loaded, because the site could learn from it. */
function WatchNft({ site, asset: { address, name, tokenId }, chainId }: AssetProps<SuggestedNft>) {
  return (
    <ApprovalModal
      title={strings('confirm.sheet.watch_nft_title')}
      description={strings('confirm.sheet.watch_nft_description', { site })}
    >
      {name ? <InfoRow label={strings('confirm.label.collection')}>{toVisibleText(name)}</InfoRow> : null}
      <InfoRow label={strings('nft_details.token_id')} valueOnNewLine={tokenId.length > LONGEST_ID_IN_ROW}>
        {tokenId}
      </InfoRow>
      <PlaceRows chainId={chainId} address={address} />
    </ApprovalModal>
  );
}

/**
 * A token id of 16 characters still shares a line with its label, and one of 17 moves to a line of
 * its own. WatchNft reads this constant only when it renders, after the module has loaded, so the
 * order of declaration does no harm.
 */
const LONGEST_ID_IN_ROW = 16;

function WatchToken({ site, asset, chainId, interactingAddress }: AssetProps<SuggestedToken>) {
  const network = useSelector(selectEvmNetworkConfigurationsByChainId)[chainId];
  // Takes the client of the chain's default RPC endpoint. The optional chaining covers a chain
  // without a configuration, which would otherwise throw here.
  const networkClientId = network?.rpcEndpoints[network.defaultRpcEndpointIndex]?.networkClientId ?? '';
  const { tokenBalance, loading } = useERC20TokenBalance(asset.address, interactingAddress, networkClientId);
  const mask = useMask();
  const symbol = toVisibleText(asset.symbol);
  // The raw balance is scaled by the decimals in the request: 1500000 with 6 decimals stands for
  // 1.5 tokens. Only the amount goes through the mask, so the symbol stays readable. A null or
  // undefined balance passes through and leads to the no-balance text below.
  const balance =
    tokenBalance &&
    `${mask(formatAmountMaxPrecision(locale, calcTokenAmount(tokenBalance, asset.decimals)))} ${symbol}`;
  return (
    <ApprovalModal
      title={strings('confirm.sheet.watch_title', { symbol })}
      description={strings('confirm.sheet.watch_description', { site })}
    >
      <InfoRow label={strings('confirm.label.balance')}>
        {loading ? <Skeleton width={100} /> : (balance ?? strings('confirm.sheet.no_balance'))}
      </InfoRow>
      <PlaceRows chainId={chainId} address={asset.address} />
    </ApprovalModal>
  );
}

/**
 * The address is shown in full, with checksum casing and selectable, so that the user can compare
 * it with another source.
 */
function PlaceRows({ chainId, address }: { chainId: Hex; address: Hex }) {
  return (
    <>
      <InfoRow label={strings('confirm.label.network')}>
        <NetworkDisplay chainId={chainId} />
      </InfoRow>
      <InfoRow label={strings('confirm.label.interacting_with')} valueOnNewLine>
        <Text variant={TextVariant.BodySm} fontFamily={FontFamily.Mono} selectable>
          {toChecksumAddress(address)}
        </Text>
      </InfoRow>
    </>
  );
}
