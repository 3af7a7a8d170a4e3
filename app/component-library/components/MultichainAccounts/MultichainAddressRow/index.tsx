/*
 * Shows an address on one network: the network's picture and name, the address in a short form,
 * and a group of buttons at the end. The short form is for display only, and the copy button
 * receives the whole address. A caller can change what copying does and add buttons, which follow
 * the copy button in the order given.
 */
import {
  AvatarNetwork,
  ButtonIcon,
  Content,
  CopyButton,
  FontFamily,
  IconColor,
  type IconName,
  useTailwind,
} from '@nembra/design-system';
import { renderShortAddress } from '@nembra/primitives';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { ClipboardHelper } from '~/util/clipboard';
import { getNetworkImageSource } from '~/util/networks';

/**
 * Apart from the row's own, these IDs cannot be changed through props and repeat in every row. In
 * a list, give each row its own `testID` and search within it.
 */
export const MULTICHAIN_ADDRESS_ROW_TEST_ID = 'multichain-address-row';
export const MULTICHAIN_ADDRESS_ROW_NETWORK_ICON_TEST_ID = 'multichain-address-row-network-icon';
export const MULTICHAIN_ADDRESS_ROW_NETWORK_NAME_TEST_ID = 'multichain-address-row-network-name';
export const MULTICHAIN_ADDRESS_ROW_ADDRESS_TEST_ID = 'multichain-address-row-address';
export const MULTICHAIN_ADDRESS_ROW_COPY_BUTTON_TEST_ID = 'multichain-address-row-copy-button';
export const MULTICHAIN_ADDRESS_ROW_QR_BUTTON_TEST_ID = 'multichain-address-row-qr-button';

export type MultichainAddressRowProps = {
  /** A CAIP-2 id. */
  chainId: string;
  /**
   * Serves both as the row's title and as the avatar's name.
   */
  networkName: string;
  /**
   * Pass it in full, because the row shortens it by itself and copies exactly this value.
   */
  address: string;
  /** Replaces the copy action. */
  copyParams?: { callback: () => Promise<void>; accessibilityLabel?: string };
  /** More buttons beside the copy button. */
  icons?: { name: IconName; callback: () => void; testId: string; accessibilityLabel: string }[];
  testID?: string;
};

/**
 * The two parts of `copyParams` fall back separately: with only a `callback`, the label stays the
 * default one. The callback is declared without parameters, so it must already know what to copy.
 */
export function MultichainAddressRow({
  chainId,
  networkName,
  address,
  copyParams,
  icons = [],
  testID = MULTICHAIN_ADDRESS_ROW_TEST_ID,
}: MultichainAddressRowProps) {
  const tw = useTailwind();
  // Each extra button uses its `testId` as its React key as well, so the IDs in `icons` must
  // differ within a row.
  return (
    <Content
      testID={testID}
      avatar={
        <AvatarNetwork
          src={getNetworkImageSource({ chainId })}
          name={networkName}
          size="lg"
          testID={MULTICHAIN_ADDRESS_ROW_NETWORK_ICON_TEST_ID}
        />
      }
      title={networkName}
      titleProps={{ testID: MULTICHAIN_ADDRESS_ROW_NETWORK_NAME_TEST_ID }}
      description={renderShortAddress(address)}
      descriptionProps={{ testID: MULTICHAIN_ADDRESS_ROW_ADDRESS_TEST_ID, fontFamily: FontFamily.Mono }}
      endAccessory={
        <View style={tw('flex-row items-center gap-3')}>
          <CopyButton
            copyText={address}
            onCopy={copyParams?.callback ?? ClipboardHelper.setString}
            accessibilityLabel={copyParams?.accessibilityLabel ?? strings('multichain_accounts.copy_address')}
            testID={MULTICHAIN_ADDRESS_ROW_COPY_BUTTON_TEST_ID}
          />
          {icons.map(({ name, callback, testId, accessibilityLabel }) => (
            <ButtonIcon
              key={testId}
              iconName={name}
              iconProps={{ color: IconColor.IconAlternative }}
              accessibilityLabel={accessibilityLabel}
              onPress={callback}
              testID={testId}
            />
          ))}
        </View>
      }
    />
  );
}
