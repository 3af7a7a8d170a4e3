import { type ActivityStatus, getChainById } from '@nembra/activity-formatting';
import {
  AvatarNetwork,
  Box,
  ButtonIcon,
  CopyButton,
  FontFamily,
  FontWeight,
  Icon,
  IconColor,
  type IconName,
  IconSize,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { type CaipChainId, getHexEvmChainId, renderShortAddress, toFormattedAddress } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { trackBlockExplorerLinkClicked } from '~/core/Analytics';
import { strings, type TextKey } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { useAnalytics } from '~/util/analytics';
import { ClipboardHelper } from '~/util/clipboard';
import { getAddressUrl, getNetworkImageSource } from '~/util/networks';
import { shortenAddress, useAddressNames } from '../source/useAddressNames';
import { ActivityDetailsSelectorsIDs } from '../testIds';
import { ValuePair } from './AmountValue';

export const STATUS_DISPLAY = {
  success: { key: 'transaction.confirmed', color: TextColor.SuccessDefault, icon: 'Check' },
  failed: { key: 'transaction.failed', color: TextColor.ErrorDefault, icon: 'CircleX' },
  cancelled: { key: 'transaction.canceled', color: TextColor.ErrorDefault, icon: 'CircleX' },
  pending: { key: 'transaction.pending', color: TextColor.WarningDefault, icon: 'Clock' },
} as const satisfies Record<ActivityStatus, { key: TextKey; color: TextColor; icon: IconName }>;

const BUILT_IN_NETWORK_NAMES: Record<string, string> = {
  'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp': 'Solana',
  'bip122:000000000019d6689c085ae165831e93': 'Bitcoin',
};

const MONO = { fontFamily: FontFamily.Mono, variant: TextVariant.BodySm };

export function ActivityDetailsStatus({ status, label }: { status: ActivityStatus; label?: string }) {
  const { key, color, icon } = STATUS_DISPLAY[status];
  return (
    <Box twClassName="flex-row items-center gap-1.5" testID={ActivityDetailsSelectorsIDs.STATUS_PILL}>
      <Icon name={icon} size={IconSize.Sm} color={color} />
      <Text fontWeight={FontWeight.Medium} color={color}>
        {label ?? strings(key)}
      </Text>
    </Box>
  );
}

export function useActivityNetworkName(chainId: string): string {
  const evmChainId = getHexEvmChainId(chainId);
  const name = useSelector(
    (state: RootState) => selectNetworkConfigurationByChainId(state, evmChainId ?? chainId)?.name,
  );
  // Transactions stay in the list after their network has been removed.
  return name ?? BUILT_IN_NETWORK_NAMES[chainId] ?? getChainById(Number(evmChainId))?.name ?? chainId;
}

export function ActivityDetailsNetworkValue({ chainId, name }: { chainId: string; name: string }) {
  const image = getNetworkImageSource({ chainId });
  return (
    <Box twClassName="shrink flex-row items-center gap-2">
      {image ? <AvatarNetwork name={name} src={image} size="xs" /> : null}
      <Text fontWeight={FontWeight.Medium} numberOfLines={1} twClassName="shrink">
        {name}
      </Text>
    </Box>
  );
}

/** An address with its name. A press shows it in full, because look-alikes differ only in the middle. */
export function ActivityDetailsAccountValue({ address, chainId }: { address: string; chainId: string }) {
  const tw = useTailwind();
  const name = useAddressNames()(address, chainId);
  const [isWhole, setWhole] = useState(false);
  const whole = toFormattedAddress(address);
  const short = shortenAddress(address);
  return (
    <>
      <Touchable
        aria-expanded={isWhole}
        accessibilityLabel={[name, whole].filter(Boolean).join(', ')}
        onPress={() => setWhole(!isWhole)}
        style={tw('min-h-10 shrink justify-center')}
      >
        {name && !isWhole ? (
          <ValuePair main={name} aside={short} asideProps={MONO} />
        ) : (
          <Text {...MONO} twClassName="text-right">
            {isWhole ? `${whole.slice(0, 22)}\n${whole.slice(22)}` : short}
          </Text>
        )}
      </Touchable>
      {isWhole ? <Copy text={whole} label={strings('activity_details.copy_address')} /> : null}
      {isWhole ? <ExplorerLink address={address} chainId={chainId} /> : null}
    </>
  );
}

/** Opens the explorer's page of an address on a non-EVM chain. */
function ExplorerLink({ address, chainId }: { address: string; chainId: string }) {
  const { navigate } = useNavigation<NavigationReference>();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const url = getAddressUrl(address, chainId as CaipChainId);
  if (!url) return null;
  return (
    <ButtonIcon
      size="sm"
      iconName="Export"
      iconProps={{ color: IconColor.IconAlternative }}
      accessibilityLabel={strings('qr_hardware.accounts.explorer', { address: shortenAddress(address) })}
      onPress={() => {
        trackBlockExplorerLinkClicked(trackEvent, createEventBuilder, {
          location: 'transaction_details_modal',
          text: strings('activity_details.view_on_block_explorer'),
          url,
        });
        navigate(...createWebviewNavDetails({ url }));
      }}
    />
  );
}

export function ActivityDetailsTransactionId({ hash }: { hash: string }) {
  return (
    <>
      <Text {...MONO}>{renderShortAddress(hash)}</Text>
      <Copy
        text={hash}
        label={strings('activity_details.copy_transaction_id')}
        testID={ActivityDetailsSelectorsIDs.TRANSACTION_ID_COPY}
      />
    </>
  );
}

function Copy({ text, label, testID }: { text: string; label: string; testID?: string }) {
  return (
    <CopyButton
      size="sm"
      copyText={text}
      onCopy={ClipboardHelper.setString}
      accessibilityLabel={label}
      testID={testID}
    />
  );
}
