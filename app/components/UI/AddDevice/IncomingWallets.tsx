import { Icon, IconColor, ListItem, ListItemVariant, Text, TextColor, TextVariant } from '@nembra/design-system';
import type { IncomingWallet } from '~/core/QrSync';
import { strings } from '~/locales/i18n';
import { renderShortAddress } from '~/util/address';

/** What has come, by its names and first addresses. */
export function IncomingWallets({ wallets }: { wallets: IncomingWallet[] }) {
  return wallets.map(({ index, name, address, accountCount, isHere }) => (
    <ListItem
      key={index}
      variant={ListItemVariant.TwoLines}
      startAccessory={<Icon name={accountCount === undefined ? 'Key' : 'Wallet'} color={IconColor.IconAlternative} />}
      title={name}
      description={[
        renderShortAddress(address),
        ...(accountCount ? [strings('app_settings.add_device.accounts', { count: accountCount })] : []),
      ].join(' · ')}
      endAccessory={
        isHere ? (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings('app_settings.add_device.here')}
          </Text>
        ) : undefined
      }
    />
  ));
}
