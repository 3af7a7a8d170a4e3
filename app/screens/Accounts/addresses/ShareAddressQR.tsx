/*
 * Shows the address that an account group uses on one chain, with ways to copy it, share it, look
 * it up in a block explorer or move to another network. The route supplies the group and chain;
 * the store supplies the account, names and icon for them. Choosing another network opens the
 * address list, whose rows navigate back here with a new `chainId`, so the hooks must cope with a
 * chain that changes while the screen is mounted. `getExplorerUrl` decides whether the header has
 * an explorer link.
 */
import {
  AvatarAccount,
  BannerAlert,
  Button,
  ButtonIcon,
  QrCode,
  Screen,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import type { NetworkState } from '@nembra/network-controller';
import { type CaipChainId, formatChainIdToCaip, isNonEvmChainId, toFormattedAddress } from '@nembra/primitives';
import { useNavigation, useRoute } from '@react-navigation/native';
import { useEffect } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { getAvatarAccountVariant } from '~/component-library/components/Avatars/getAvatarAccountVariant';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { links } from '~/platform/links';
import { share } from '~/platform/share';
import {
  selectFullAccountGroupName,
  selectIconSeedAddressByAccountGroupId,
  selectInternalAccountByAccountGroupAndScope,
} from '~/selectors/accountTreeController';
import {
  selectEvmNetworkConfigurationsByChainId,
  selectNetworkConfigurationByChainId,
} from '~/selectors/networkController';
import { selectAvatarAccountType } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { useAnalytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { findBlockExplorerUrlForChain, getAddressUrl } from '~/util/networks';
import { getQrCodeViewedAccountType, trackQrCodeViewed } from '../analytics';
import { ShareAddressIds, ShareAddressQRIds } from '../testIds';
import { copyAddress } from './copyAddress';
import type { ShareAddressQRParams } from './navigationDetails';
import { openReceiveNetworks } from './openReceive';
import { QRAccountDisplay } from './QRAccountDisplay';
import { useBackupReminder } from './useBackupReminder';

/** One address as a QR code, for receiving. */
export function ShareAddressQR() {
  const tw = useTailwind();
  // Side by side, enlarged labels would break within their words.
  const isEnlarged = useIsTextEnlarged();
  const navigation = useNavigation<NavigationReference>();
  const { groupId, chainId: givenChainId } = useRoute().params as ShareAddressQRParams;
  // Token lists pass a chain's hex id, but accounts are found by its CAIP id.
  const chainId = formatChainIdToCaip(givenChainId);
  const { trackEvent, createEventBuilder } = useAnalytics();
  const name = useSelector((state: RootState) => selectFullAccountGroupName(state, groupId));
  // The selector returns a function of chain and group. It may find no account, which the lines up
  // to the early return below have to allow for.
  const account = useSelector(selectInternalAccountByAccountGroupAndScope)(chainId, groupId);
  const address = account ? toFormattedAddress(account.address) : '';
  // Named in the heading and in the warning. A chain without a configuration appears under its
  // CAIP id.
  const network = useSelector(
    (state: RootState) => selectNetworkConfigurationByChainId(state, chainId)?.name ?? chainId,
  );
  const networks = useSelector(selectEvmNetworkConfigurationsByChainId);
  const explorerUrl = getExplorerUrl({ address, chainId, networks });
  const iconSeedAddress = useSelector(selectIconSeedAddressByAccountGroupId(groupId));
  const avatarAccountType = getAvatarAccountVariant(useSelector(selectAvatarAccountType));
  useBackupReminder();

  // A string rather than the account object, so the effect below compares it by value: an account
  // replaced by an equal copy in the store doesn't count as another view.
  const accountType = account && getQrCodeViewedAccountType(account);
  // Counts the first view and also a switch to another network, since `chainId` is a dependency.
  // Without an account there is no code to view, so nothing is sent.
  useEffect(() => {
    if (!accountType) return;
    const chain_id_caip = chainId as CaipChainId;
    trackQrCodeViewed(trackEvent, createEventBuilder, {
      location: 'address_list',
      account_type: accountType,
      chain_id_caip,
    });
  }, [trackEvent, createEventBuilder, accountType, chainId]);

  // Must stay below the hooks: React needs the same hooks in the same order on each render, and an
  // account can appear or vanish between renders.
  if (!account) return null;

  // For opening the explorer and for sharing, whose rejected promises would otherwise go
  // unhandled. Copying doesn't need it, as `copyAddress` deals with its own failure.
  const report = (error: unknown) => AppLogger.error(error, 'An address could not be handed on');

  return (
    <Screen
      // The screen stays when another network is chosen; its scroll position would cut the new code.
      key={chainId}
      testID={ShareAddressIds.SHARE_ADDRESS_CONTAINER}
      onBack={navigation.goBack}
      backButtonProps={{ testID: ShareAddressQRIds.GO_BACK }}
      headerEndAccessory={explorerUrl ? <ExplorerLink onPress={() => links.open(explorerUrl).catch(report)} /> : null}
      footer={
        <View style={tw('gap-3', !isEnlarged && 'flex-row')}>
          <Button
            variant="secondary"
            startIconName="Share"
            onPress={() => share.text(address).catch(report)}
            twClassName="self-stretch"
          >
            {strings('multichain_accounts.share_address.share')}
          </Button>
          <View style={tw(!isEnlarged && 'flex-1')}>
            <Button
              isFullWidth
              startIconName="Copy"
              onPress={() => copyAddress(address)}
              testID={ShareAddressQRIds.SHARE_ADDRESS_QR_COPY_BUTTON}
            >
              {strings('multichain_accounts.share_address.copy')}
            </Button>
          </View>
        </View>
      }
    >
      <Text variant={TextVariant.HeadingLg} accessibilityRole="header">
        {strings('multichain_accounts.share_address.receive_on', { network })}
      </Text>
      <View style={tw('flex-row items-center gap-2 pb-6 pt-1')}>
        <AvatarAccount address={iconSeedAddress} variant={avatarAccountType} size="sm" />
        <Text color={TextColor.TextAlternative} numberOfLines={2} twClassName="shrink">
          {name}
        </Text>
      </View>
      <QrCode
        testID={ShareAddressIds.SHARE_ADDRESS_QR_CODE}
        value={address}
        accessibilityLabel={strings('multichain_accounts.share_address.qr_code_of', { address })}
      />
      <QRAccountDisplay address={address} />
      <BannerAlert
        severity="warning"
        title={strings('multichain_accounts.share_address.only_for', { network })}
        description={strings('multichain_accounts.share_address.only_for_description')}
      />
      <TextButton
        twClassName="mt-4 self-center"
        onPress={() => openReceiveNetworks(navigation.navigate, { groupId, name })}
        testID={ShareAddressQRIds.OTHER_NETWORK_BUTTON}
      >
        {strings('multichain_accounts.share_address.other_network')}
      </TextButton>
    </Screen>
  );
}

/**
 * Both forms carry the same test id, so tests find the link at either text size. The icon alone
 * shows no text and therefore gets the label for screen readers.
 */
function ExplorerLink({ onPress }: { onPress: () => void }) {
  const testID = ShareAddressIds.SHARE_ADDRESS_VIEW_ON_EXPLORER_BUTTON;
  const label = strings('multichain_accounts.share_address.view_on_explorer');
  // Enlarged, the label is wider than the bar.
  return useIsTextEnlarged() ? (
    <ButtonIcon iconName="Export" accessibilityLabel={label} onPress={onPress} testID={testID} />
  ) : (
    <TextButton endIconName="Export" onPress={onPress} testID={testID}>
      {label}
    </TextButton>
  );
}

/**
 * Gives the address's page in the chain's block explorer. Without a URL the header shows no link.
 */
function getExplorerUrl({
  address,
  chainId,
  networks,
}: {
  address: string;
  chainId: string;
  networks: NetworkState['networkConfigurationsByChainId'];
}): string | undefined {
  // Non-EVM chains leave before the lookup, because `networks` comes from the selector for EVM
  // configurations. For them `getAddressUrl` supplies the complete URL.
  if (isNonEvmChainId(chainId)) return getAddressUrl(address, chainId as CaipChainId);
  const explorerUrl = findBlockExplorerUrlForChain(chainId, networks);
  // `&&` passes a missing explorer on as it is, instead of producing a link that starts with
  // "undefined". The base should have no trailing slash, because one is added here: base `B` and
  // address `0xA` give `B/address/0xA`.
  return explorerUrl && `${explorerUrl}/address/${address}`;
}
