/*
 * Shows what is about to be added and points out what differs from what the wallet knows. The
 * endpoint is compared with the one already known for the chain, and this happens for every
 * network. `Notices` adds further warnings for networks from elsewhere, based on the public chain
 * list and the spelling of the address. Everything here informs only: no result is passed to the
 * parent, so a warning does not stop the approval.
 */
import {
  AvatarNetwork,
  BannerAlert,
  type BannerAlertSeverity,
  ButtonIcon,
  Icon,
  IconColor,
  IconSize,
  KeyValueRow,
  ListItem,
  Tag,
  TextColor,
  Touchable,
  useControlWords,
  useTailwind,
} from '@nembra/design-system';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { CommonSelectorsIDs } from '~/constants/testIds';
import type { SafeChain } from '~/hooks/useSafeChains';
import { strings } from '~/locales/i18n';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { selectUseSafeChainsListValidation } from '~/selectors/preferencesController';
import {
  compareSanitizedUrl,
  getDecimalChainId,
  getNetworkImageSource,
  hostnameOf,
  PopularList,
  toggleUseSafeChainsListValidation,
} from '~/util/networks';
import { isValidASCIIURL, toPunycodeURL } from '~/util/punycode';
import { NetworkApprovalBottomSheetSelectorsIDs as ids, MISSMATCH_RPC_URL_TEST_ID } from '../testIds';
import { findSafeChain } from './addNetwork';
import type { NetworkToApprove } from './NetworkToApprove';

/** Shorter than the second for which a site's request cannot be confirmed, so the notice appears before that. */
const PATIENCE_MS = 700;

export type NetworkVerificationInfoProps = {
  network: NetworkToApprove;
  /**
   * Undefined as long as there is no list to compare with.
   */
  safeChains: readonly SafeChain[] | undefined;
  /** True if the network does not come from the wallet's own list. */
  isChecking: boolean;
};

/** The details of a network to add, with warnings about anything unusual. */
export function NetworkVerificationInfo({ network, safeChains, isChecking }: NetworkVerificationInfoProps) {
  const tw = useTailwind();
  const { chainId, nickname, ticker, rpcUrl, blockExplorerUrl } = network;
  const [isReviewing, setIsReviewing] = useState(false);
  const stored = useSelector(selectEvmNetworkConfigurationsByChainId)[chainId];
  // The default endpoint of the stored network comes first, then the one from the popular list.
  // With two stored endpoints and a default index of 1, the second is compared.
  const knownUrl =
    stored?.rpcEndpoints[stored.defaultRpcEndpointIndex]?.url ??
    PopularList.find((popular) => popular.chainId === chainId)?.rpcUrl;
  // Undefined means nothing to point out: either the addresses match or none is known for this
  // chain. Otherwise it holds the known address, which turns on the tag and the comparison below.
  const otherUrl = compareSanitizedUrl(knownUrl, rpcUrl) ? undefined : knownUrl;
  // A host name is shown in full, because its end tells who owns it.
  const wholeHost = (url: string) => ({ value: hostnameOf(url) ?? url, valueTextProps: { numberOfLines: 0 } });

  // The comparison of the two hosts stays folded until the tag is pressed. A host that cannot be
  // read from an address is replaced by the whole address.
  return (
    <View>
      {isChecking ? <Notices network={network} safeChains={safeChains} /> : null}
      <ListItem
        testID={ids.DISPLAY_NAME}
        avatar={<AvatarNetwork size="lg" name={nickname} src={getNetworkImageSource({ chainId })} />}
        title={nickname}
      />
      <KeyValueRow keyLabel={strings('app_settings.network_chain_id_label')} value={getDecimalChainId(chainId)} />
      <KeyValueRow keyLabel={strings('app_settings.network_symbol_label')} value={ticker} />
      <KeyValueRow
        keyLabel={strings('networks.network_rpc_url_label')}
        keyTextProps={otherUrl ? { color: TextColor.PrimaryDefault } : undefined}
        keyEndAccessory={
          otherUrl ? (
            <Touchable
              testID={MISSMATCH_RPC_URL_TEST_ID}
              aria-expanded={isReviewing}
              onPress={() => setIsReviewing(!isReviewing)}
              style={tw('flex-row items-center')}
            >
              <Tag severity="info" startIconName="Info">
                {strings('networks.review')}
              </Tag>
              <Icon name="ArrowRight" size={IconSize.Xs} color={IconColor.InfoDefault} />
            </Touchable>
          ) : undefined
        }
        {...wholeHost(rpcUrl)}
      />
      {otherUrl && isReviewing ? (
        <BannerAlert
          severity="info"
          description={strings('networks.rpc_url_differs', {
            known: wholeHost(otherUrl).value,
            requested: wholeHost(rpcUrl).value,
          })}
        />
      ) : null}
      {blockExplorerUrl ? (
        <KeyValueRow keyLabel={strings('app_settings.network_block_explorer_label')} {...wholeHost(blockExplorerUrl)} />
      ) : null}
    </View>
  );
}

/**
 * A component of its own, so the wait in `useHasWaited` begins when checking does. The warning
 * about characters outside ASCII depends neither on the user's setting nor on the chain list, and
 * it has no close button.
 */
function Notices({ network, safeChains }: Omit<NetworkVerificationInfoProps, 'isChecking'>) {
  const tw = useTailwind();
  const words = useControlWords();
  const isCheckOn = useSelector(selectUseSafeChainsListValidation);
  const hasWaited = useHasWaited();
  // Holds the origins of closed notices, with 'invitation' for the offer to turn on the check.
  // That word must not become an alert's origin, or closing one would hide the other. The list is
  // lost on unmounting, so closed notices then return.
  const [closed, setClosed] = useState<string[]>([]);
  // Without a list nothing is compared, as each network would otherwise look unknown. The notice
  // about an unchecked chain covers that case after the wait.
  const alerts = isCheckOn && safeChains ? compareWithChainList(network, safeChains) : [];
  const close = (origin: string) => setClosed([...closed, origin]);

  return (
    <View style={tw('gap-2')}>
      {isCheckOn || closed.includes('invitation') ? null : (
        <BannerAlert
          description={`${strings('wallet.network_details_check')} ${strings('wallet.network_check_validation_desc')}`}
          actionButtonLabel={strings('wallet.turn_on_network_check_cta')}
          actionButtonOnPress={() => toggleUseSafeChainsListValidation(true)}
          actionButtonProps={{ testID: ids.CONFIRM_NETWORK_CHECK }}
          endAccessory={
            <ButtonIcon
              testID={ids.CANCEL_NETWORK_CHECK}
              iconName="Close"
              size="sm"
              accessibilityLabel={words.close}
              onPress={() => close('invitation')}
            />
          }
        />
      )}
      {isValidASCIIURL(network.rpcUrl) ? null : (
        <BannerAlert
          severity="warning"
          description={`${strings('networks.network_rpc_url_warning_punycode')}\n${hostnameOf(toPunycodeURL(network.rpcUrl))}`}
        />
      )}
      {isCheckOn && !safeChains && hasWaited ? <BannerAlert description={strings('networks.unchecked_chain')} /> : null}
      {alerts
        .filter(({ alertOrigin }) => !closed.includes(alertOrigin))
        .map(({ alertOrigin, alertSeverity, alertError }) => (
          <BannerAlert
            key={alertOrigin}
            testID={CommonSelectorsIDs.ERROR_MESSAGE}
            severity={alertSeverity}
            description={alertError}
            onClose={() => close(alertOrigin)}
          />
        ))}
    </View>
  );
}

/** Delays the notice, or it would flash whenever the list loads a moment later. */
function useHasWaited(): boolean {
  // Turns true once and stays so until unmounting. The cleanup stops the timer if the sheet closes
  // earlier.
  const [hasWaited, setHasWaited] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setHasWaited(true), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, []);
  return hasWaited;
}

/**
 * `alertOrigin` is both the React key and the mark for a closed alert, so it must be unique within
 * one result.
 */
type NetworkAlert = { alertOrigin: string; alertSeverity: BannerAlertSeverity; alertError: string };

/**
 * Gives no alerts if the proposal agrees with the list, and at most two if the chain is found. For
 * a listed Polygon with the symbol POL, a proposal named 'polygon' with the symbol FAKE gives only
 * the alert about the symbol.
 */
function compareWithChainList({ chainId, nickname, ticker }: NetworkToApprove, safeChains: readonly SafeChain[]) {
  const chain = findSafeChain(safeChains, chainId);
  const alerts: NetworkAlert[] = [];
  const warn = (alertOrigin: string, alertError: string) =>
    alerts.push({ alertOrigin, alertSeverity: 'warning', alertError });
  // An unlisted chain has no name or symbol to compare with, so this alert stands alone.
  if (!chain) {
    warn('unknown_chain', strings('networks.unknown_chain'));
    return alerts;
  }
  const { name, nativeCurrency } = chain;
  // Case is ignored for the name but counts for the symbol, so 'pol' instead of 'POL' gives a
  // warning.
  if (name.toLowerCase() !== nickname.toLowerCase()) warn('chain_name', strings('networks.name_differs', { name }));
  if (nativeCurrency.symbol !== ticker) warn('chain_ticker', strings('networks.symbol_differs', nativeCurrency));
  return alerts;
}
