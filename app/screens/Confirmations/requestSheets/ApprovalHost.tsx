/*
 * Picks the sheet for the current approval and draws nothing when there is none, when its data
 * does not parse or while requests may not be shown. The raw approval goes through
 * readSheetRequest first, so the branches below receive checked data typed by approval type.
 * Watching an asset, adding a network and switching network have their own branches, and the
 * remaining types are looked up in a table. The components here supply only the content;
 * ApprovalModal finds the approval by itself and answers it.
 */
import { ApprovalType } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { type NetworkToApprove, NetworkVerificationInfo } from '~/components/UI/Networks';
import { PermissionsSummary, SiteHeading } from '~/components/UI/PermissionsSummary';
import { useSafeChains } from '~/hooks/useSafeChains';
import { strings } from '~/locales/i18n';
import { PopularList } from '~/util/networks';
import { openTable } from '~/util/tables';
import { describeOrigin } from '../names/describeOrigin';
import { OriginTag } from '../names/OriginTag';
import { useNetworkInfo } from '../names/useNetworkInfo';
import { useCurrentApprovalRequest } from '../request/useCurrentApprovalRequest';
import { selectCanShowRequests } from '../routing/selectApprovalScreen';
import { toVisibleText } from '../signatures/toVisibleText';
import { ApprovalModal } from './ApprovalModal';
import { type RequestDataOf, readSheetRequest } from './requests';
import { WatchAssetApproval } from './WatchAssetApproval';

const sheets = openTable('confirm', 'sheets');

/** Draws the approvals that are answered in a sheet, above the navigator. */
export function ApprovalHost() {
  const { approvalRequest } = useCurrentApprovalRequest();
  const canShow = useSelector(selectCanShowRequests);
  const request = readSheetRequest(approvalRequest);
  // The raw approval is needed besides the parsed one, because parsing keeps only the type and
  // requestData, while id and origin are read below.
  if (!approvalRequest || !request || !canShow) return null;
  const { id, origin } = approvalRequest;
  const site = describeOrigin(origin);
  // Keying a sheet by the approval's id remounts it for the next request, so local state does not
  // carry over between two requests of the same type.
  if (request.type === ApprovalType.WatchAsset)
    return <WatchAssetApproval key={id} site={site} request={request.requestData} />;
  if (request.type === ApprovalType.AddEthereumChain)
    return <AddNetworkApproval key={id} site={site} request={request.requestData} />;
  if (request.type === ApprovalType.SwitchEthereumChain)
    return <SwitchNetworkApproval key={id} origin={origin} request={request.requestData} />;
  // Types without a branch above get nothing but a key from here, so their sheets have to find the
  // request data themselves.
  const Sheet = sheets.find(request.type);
  return Sheet ? <Sheet key={id} /> : null;
}

/**
 * The check is skipped only if one popular entry matches both the chain id and the RPC URL. A
 * known chain id with a different URL is still checked.
 */
function AddNetworkApproval({
  site,
  request: { chainId, chainName, ticker, rpcUrl, blockExplorerUrl },
}: {
  site: string;
  request: RequestDataOf<typeof ApprovalType.AddEthereumChain>;
}) {
  const { safeChains } = useSafeChains();
  // The name and ticker are the site's own text, so both go through toVisibleText before they are
  // shown.
  const network: NetworkToApprove = {
    chainId,
    nickname: toVisibleText(chainName),
    ticker: toVisibleText(ticker),
    rpcUrl,
    blockExplorerUrl: blockExplorerUrl ?? undefined,
  };
  return (
    <ApprovalModal
      title={strings('confirm.sheet.add_network_title')}
      description={strings('confirm.sheet.add_network_description', { site })}
    >
      <NetworkVerificationInfo
        network={network}
        safeChains={safeChains}
        // A network from the wallet's own list needs no check.
        isChecking={!PopularList.some((popular) => popular.chainId === chainId && popular.rpcUrl === rpcUrl)}
      />
    </ApprovalModal>
  );
}

function SwitchNetworkApproval({
  origin,
  request,
}: {
  origin: string;
  request: RequestDataOf<typeof ApprovalType.SwitchEthereumChain>;
}) {
  // The request carries nothing but a chain id, so the site cannot supply the name or image shown
  // here.
  const { name, src } = useNetworkInfo(request.chainId);
  const heading = (
    <SiteHeading
      name={describeOrigin(origin)}
      sentence={strings('permissions.wants_network')}
      tag={<OriginTag origin={origin} />}
    />
  );
  return (
    <ApprovalModal title={strings('confirm.sheet.switch_network_title')} heading={heading}>
      <PermissionsSummary isNetworkSwitch accounts={[]} networkAvatars={[{ name, imageSource: src }]} />
    </ApprovalModal>
  );
}
